import type { Actor, FactionId, MachineRole, WeaponKind } from '../../records/battleTypes';
import { register } from '../../rules/settings/settingsRegistry';

/** An actor that `configure` has turned into a machine. */
export type Machine = Actor & { modernRole: MachineRole };

/** What a type of machine can do. Lengths in world units, times in seconds of battle time. */
export interface MachineSpec {
  role: MachineRole;
  label: string;
  hp: number;
  shieldHp?: number;
  /** Of each round, whatever the weapon does in other hands. */
  damage?: number;
  vision: number;
  range: number;
  accuracy: number;
  /** Factor on the hit chance of aimed shots at the machine. */
  exposure: number;
  flying?: boolean;
  /** Between two single shots. */
  reload?: number;
}

/** Machines that patrol; the pairs are ranges to draw from. */
export interface PatrolSpec extends MachineSpec {
  /** From the end of a patrol to the squad's next. */
  interval: number;
  /** Speed multiplier. */
  patrol: [number, number];
  /** How far ahead of the vehicle. */
  distance: [number, number];
}

export const SPECIAL: Record<FactionId, PatrolSpec> = {
  china: {
    role: 'ball',
    label: '战斗球',
    hp: 300,
    damage: 50,
    vision: 500,
    range: 700,
    accuracy: 0.8,
    exposure: 0.2,
    interval: 3,
    patrol: [4, 6],
    distance: [270, 300],
  },
  usa: {
    role: 'frog',
    label: '战斗蛙',
    hp: 400,
    damage: 50,
    vision: 500,
    range: 700,
    accuracy: 0.8,
    exposure: 0.25,
    interval: 1,
    patrol: [3, 4],
    distance: [300, 300],
  },
  india: {
    role: 'moto',
    label: '机甲双轮',
    hp: 800,
    damage: 125,
    vision: 500,
    range: 700,
    accuracy: 0.6,
    exposure: 0.5,
    interval: 3,
    patrol: [2, 3],
    distance: [270, 300],
  },
  europe: {
    role: 'helicopter',
    label: '无人隐身机',
    hp: 60,
    damage: 85,
    vision: 500,
    range: 700,
    accuracy: 0.8,
    exposure: 0.6,
    flying: true,
    interval: 3,
    patrol: [1.8, 2.2],
    distance: [270, 300],
  },
  soviet: {
    role: 'crawler',
    label: '战斗块',
    hp: 600,
    damage: 5,
    vision: 500,
    range: 700,
    accuracy: 0.6,
    exposure: 0.15,
    interval: 3,
    patrol: [1, 1.2],
    distance: [200, 200],
  },
  middle_east: {
    role: 'shield',
    label: '无人盾车',
    hp: 400,
    shieldHp: 1200,
    damage: 8,
    vision: 540,
    range: 600,
    accuracy: 0.4,
    exposure: 0.9,
    interval: 0,
    patrol: [1.2, 1.2],
    distance: [90, 110],
  },
};

export const DOG: PatrolSpec = {
  role: 'dog',
  label: '机器狗',
  hp: 180,
  vision: 500,
  range: 550,
  accuracy: 0.8,
  exposure: 1,
  reload: 1,
  interval: 5,
  patrol: [1, 1],
  distance: [200, 300],
};

export const DRONE: MachineSpec = {
  role: 'combat_drone',
  label: '战斗无人机',
  hp: 150,
  vision: 700,
  range: 620,
  accuracy: 0.8,
  exposure: 0.6,
  flying: true,
  reload: 6,
};

// The group holds the tables themselves, so a designer's values reach every reader of them.
register('modern', { special: SPECIAL, dog: DOG, drone: DRONE });

/** The gun of a faction's own machine; dogs and drones have a rifle without a magazine. */
export interface MachineGun {
  weapon: WeaponKind;
  /** Rounds that it fires before it has to reload. */
  magazine: number;
  /** Between two single shots, while no vehicle leads the machine. */
  reloadSeconds: number;
}

export const MACHINE_GUNS: Partial<Record<MachineRole, MachineGun>> = {
  ball: { weapon: 'sticky', magazine: 5, reloadSeconds: 0.1 },
  frog: { weapon: 'micro_missile', magazine: 5, reloadSeconds: 2 },
  moto: { weapon: 'antitank', magazine: 2, reloadSeconds: 1 },
  helicopter: { weapon: 'small_missile', magazine: 3, reloadSeconds: 1 },
  crawler: { weapon: 'crawler_round', magazine: 75, reloadSeconds: 1 / 15 },
  shield: { weapon: 'lab_cannon', magazine: 25, reloadSeconds: 0.4 },
};

export function isMachine(a: { modernRole?: string }): a is Machine {
  return Boolean(a.modernRole);
}

export function spec(machine: Pick<Actor, 'modernRole' | 'faction'>): MachineSpec {
  return machine.modernRole === 'combat_drone' ? DRONE : patrolSpec(machine);
}

/** The row of a machine that is no drone. */
export function patrolSpec({ modernRole, faction }: Pick<Actor, 'modernRole' | 'faction'>): PatrolSpec {
  return modernRole === 'dog' ? DOG : factionSpec(faction);
}

export function factionSpec(faction: FactionId | null | undefined): PatrolSpec {
  const row = faction ? SPECIAL[faction] : undefined;
  if (!row) throw new Error(`No machine for faction ${faction}`);
  return row;
}
