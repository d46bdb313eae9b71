import type { TextStorage } from '../../page/deviceStorage';
import type { DeploymentPreferences } from '../../page/handles/deploymentTypes';
import type { EraChoice, FactionId } from '../../records/battleTypes';
import { definitions as maps } from '../../rules/battlefield/mapThemes';
import { setup } from '../../rules/settings/gameSettings';

export const FORCE_CHOICES = {
  artillery: [0, 6, 12, 18],
  rocket: [0, 1, 2, 3],
  scouts: [0, 0.3, 0.6, 1],
  modernWaves: [2, 5, 8, -1],
} as const;
export const ERA_CHOICES: readonly EraChoice[] = ['1970', '2030', 'cross'];
export const COUNTS: readonly number[] = [1, 2, 3, 4, 5];

/** The vehicle paints that everybody has: id, label, base and trim colour. */
export const PAINTS_2030 = [
  { id: 'default', label: '原装', base: '#76877a', trim: '#d9e2d4' },
  { id: 'aurora', label: '极光灰', base: '#4f7e8c', trim: '#bfe8e2' },
  { id: 'ember', label: '赤焰沙', base: '#9a5548', trim: '#f0bd91' },
  { id: 'cobalt', label: '钴蓝线', base: '#3e5f91', trim: '#b6d1f0' },
  { id: 'jade', label: '青玉脉', base: '#477b69', trim: '#b9e1bd' },
  { id: 'violet', label: '紫电斑', base: '#6e5d8f', trim: '#dbc8ef' },
  { id: 'signal', label: '警戒黄', base: '#8b7d3c', trim: '#f1e9a3' },
] as const;

const FORCES_KEY = 'orvane-deployment-forces-v2';
const SELECTIONS_KEY = 'orvane-deployment-selections-v1';
const USUAL_PERSONA = '一根筋';

export type ForceKind = keyof typeof FORCE_CHOICES;
export type SelectionKey = 'faction' | 'mapId' | 'count' | 'persona' | 'paint';
export type RandomSource = () => number;

/** Who may fight, and who may lead the other side. */
export interface Contestants {
  factions: readonly { id: FactionId }[];
  personas: readonly string[];
}

/** The choices as they stand in the dialog. */
export interface DeploymentDraft {
  chosen: DeploymentPreferences;
  /** Chosen by the player, and not drawn. */
  factionFixed: boolean;
  mapFixed: boolean;
}

export interface DraftOptions {
  /** Draws everything anew; only the number of regiments is kept. */
  quick: boolean;
  hasPersonalPaint: boolean;
}

/** The choices at the opening of the dialog: what was remembered, and what is drawn in the place of the rest. */
export function draftDeployment(
  { factions, personas }: Contestants,
  { quick, hasPersonalPaint }: DraftOptions,
  storage: TextStorage,
  random: RandomSource,
): DeploymentDraft {
  const remembered = readRecord(storage, SELECTIONS_KEY) ?? {};
  const saved = quick ? {} : remembered;
  const savedFaction = factions.find(({ id }) => id === saved.faction)?.id;
  const savedMap = maps.find(({ id }) => id === saved.mapId)?.id;
  const faction = savedFaction ?? draw(factions, random).id;
  const forces = { ...usualForces(), ...(quick ? {} : savedForces(storage)) };
  const chosen: DeploymentPreferences = {
    ...setup,
    ...forces,
    artillery: fullBattery(forces.artillery),
    count: COUNTS.find((count) => count === remembered.count) ?? setup.count,
    faction,
    enemyFaction: drawEnemy(factions, faction, random),
    mapId: savedMap ?? draw(maps, random).id,
    persona: quick ? draw(personas, random) : persona(personas, saved.persona),
    ownEra: 'cross',
    enemyEra: 'cross',
    paint: hasPersonalPaint ? 'personal' : stockPaint(saved.paint),
    mode: 'internal',
    strategy: 'advance',
  };
  return { chosen, factionFixed: savedFaction !== undefined, mapFixed: savedMap !== undefined };
}

export function chooseFaction(
  draft: DeploymentDraft,
  choice: string,
  factions: Contestants['factions'],
  random: RandomSource,
): void {
  const named = factions.find(({ id }) => id === choice);
  const { id } = named ?? draw(factions, random);
  draft.factionFixed = named !== undefined;
  draft.chosen.faction = id;
  draft.chosen.enemyFaction = drawEnemy(factions, id, random);
}

export function chooseMap(draft: DeploymentDraft, choice: string, random: RandomSource): void {
  const named = maps.find(({ id }) => id === choice);
  draft.mapFixed = named !== undefined;
  draft.chosen.mapId = (named ?? draw(maps, random)).id;
}

/** Keeps one choice for the next time. A record that can't be read is left as it is. */
export function rememberSelection(storage: TextStorage, key: SelectionKey, value: string | number): void {
  const remembered = readRecord(storage, SELECTIONS_KEY);
  if (remembered) writeStored(storage, SELECTIONS_KEY, JSON.stringify({ ...remembered, [key]: value }));
}

export function rememberForces(storage: TextStorage, chosen: DeploymentPreferences): void {
  const { artillery, rocket, scouts, modernWaves } = chosen;
  writeStored(storage, FORCES_KEY, JSON.stringify({ artillery, rocket, scouts, modernWaves }));
}

/** A device without storage, or with a full one, plays on and remembers nothing. */
export function writeStored(storage: TextStorage, key: string, text: string): void {
  try {
    storage.setItem(key, text);
  } catch {}
}

export function readStored(storage: TextStorage, key: string): string | null {
  try {
    return storage.getItem(key);
  } catch {
    return null;
  }
}

/** The stored record, an empty one when there is none, or nothing when the text is damaged. */
function readRecord(storage: TextStorage, key: string): Record<string, unknown> | null {
  try {
    const record: unknown = JSON.parse(readStored(storage, key) ?? 'null');
    return typeof record === 'object' && record !== null ? { ...record } : {};
  } catch {
    return null;
  }
}

function usualForces(): Pick<DeploymentPreferences, ForceKind> {
  const { artillery, rocket, scouts, modernWaves } = setup;
  return { artillery, rocket, scouts, modernWaves };
}

function savedForces(storage: TextStorage): Partial<Record<ForceKind, number>> {
  const saved = readRecord(storage, FORCES_KEY) ?? {};
  const forces: Partial<Record<ForceKind, number>> = {};
  for (const kind of Object.keys(FORCE_CHOICES) as ForceKind[]) {
    const value = kind === 'artillery' ? fullBattery(saved[kind]) : saved[kind];
    const allowed: readonly number[] = FORCE_CHOICES[kind];
    if (typeof value === 'number' && allowed.includes(value)) forces[kind] = value;
  }
  return forces;
}

/** A full battery once had 20 guns, and settings and saved choices may still say so. */
function fullBattery<T>(guns: T): T | number {
  return guns === 20 ? 18 : guns;
}

function persona(personas: readonly string[], saved: unknown): string {
  return (
    [saved, setup.persona].find(
      (name): name is string => typeof name === 'string' && personas.includes(name),
    ) ?? USUAL_PERSONA
  );
}

function stockPaint(saved: unknown): string {
  return PAINTS_2030.find(({ id }) => id === saved)?.id ?? 'default';
}

function drawEnemy(factions: Contestants['factions'], own: FactionId, random: RandomSource): FactionId {
  return draw(
    factions.filter(({ id }) => id !== own),
    random,
  ).id;
}

function draw<T>(list: readonly T[], random: RandomSource): T {
  return list[Math.floor(random() * list.length)];
}
