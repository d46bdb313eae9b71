/*
 * Turns the player's weapons of one type, from one era or from all, into plain rows and sums them
 * up. The totals are taken from the rows alone, so they agree with the list beside them.
 */
import type { Actor, BattleState, Era, SupportStage } from '../../records/battleTypes';
import { ROCKET_ROUNDS } from '../state/battleTables';
import { ownedSupport } from '../state/forces';

export interface OrdnanceUnit {
  id: string;
  /** Until it can fire; for a launcher, until it is full. */
  seconds: number;
  firing: boolean;
  queued: boolean;
  stage: SupportStage | undefined;
  mode: NonNullable<Actor['fireMode']>;
  /** Whole rockets; guns have none to count. */
  ammunition: number | null;
}

export interface OrdnanceStatus {
  count: number;
  ready: number;
  firing: number;
  nextReload: number;
  lastReload: number;
  units: OrdnanceUnit[];
}

/** What the command panel shows about the player's guns or launchers. */
export function ordnanceStatus(
  s: BattleState,
  type: 'artillery' | 'rocket',
  groupEra: Era | null = null,
): OrdnanceStatus {
  const units: OrdnanceUnit[] = [];
  for (const u of ownedSupport(s)) {
    if (u.type === type && u.alive && (!groupEra || u.era === groupEra)) units.push(report(s, u));
  }
  // A firing launcher is left out, since its rounds don't refill during a salvo. With nobody
  // reloading both times are 0, where a bare `Math.min()` would give Infinity.
  const reloads = units.filter((unit) => unit.seconds > 0 && !unit.firing).map((unit) => unit.seconds);
  return {
    count: units.length,
    ready: units.filter(isReady).length,
    firing: units.filter((unit) => unit.firing).length,
    nextReload: reloads.length > 0 ? Math.min(...reloads) : 0,
    lastReload: Math.max(0, ...reloads),
    units,
  };
}

function report(s: BattleState, u: Actor): OrdnanceUnit {
  // Seconds are rounded up, so 0.2 left shows as 1; the 1e-8 keeps a rounding rest from turning 60
  // into 61.
  return {
    id: u.id,
    seconds: Math.max(0, Math.ceil((u.readyAt ?? 0) - s.elapsed - 1e-8)),
    firing: Boolean(u.salvo),
    queued: Boolean(u.pendingFireArea),
    stage: u.supportStage,
    mode: u.fireMode ?? 'idle',
    ammunition: u.type === 'rocket' ? Math.floor((u.ammunition ?? ROCKET_ROUNDS) + 1e-8) : null,
  };
}

function isReady({ firing, stage, ammunition, seconds }: OrdnanceUnit): boolean {
  // A launcher with 20 rockets is ready although it still reloads; a gun has to reach zero
  // seconds.
  return !firing && stage === 'ready' && (ammunition === null ? seconds === 0 : ammunition >= 1);
}
