import type { Actor } from '../../records/battleTypes';

/**
 * The columns of a frame row, by which frames describe actors. Cell 0 is the actor's id. Peers count the
 * columns, so none may change its place.
 */
export const frameKeys = [
  'x',
  'y',
  'z',
  'heading',
  'pitch',
  'hp',
  'alive',
  'currentSpeed',
  'aimHeading',
  'aimPitch',
  'posture',
  'jumpHeight',
  'readyAt',
  'supportStage',
  'shotsFired',
  'ammunition',
  'revealedUntil',
  'frogMarkedAt',
  'machineAmmo',
  'machineReloadAt',
  'era',
  'maxHp',
  'flying',
  'aimKind',
  'shieldHp',
  'shieldActive',
  'shieldHeading',
  // Seen from the receiving team: whether it knows the actor, and whether the other team does.
  'known',
  'enemyKnown',
  'aimUpdatedAt',
] as const satisfies readonly (keyof Actor)[];

/** The column of `formationId`. */
export const FORMATION_COLUMN = 33;

/** Points of an actor and the column of their x; y follows. A point whose x is null is no point. */
export const POINT_COLUMNS = {
  aimPoint: 31,
  formationStation: 34,
  goal: 36,
  jointHome: 38,
} as const satisfies Partial<Record<keyof Actor, number>>;

/** Cells of a whole row, the id included. */
export const FRAME_CELLS = 40;

export type FrameCell = string | number | boolean | null;

/** The whole row of an actor. */
export type FrameRow = [id: string, ...cells: FrameCell[]];

/** Only the cells that have changed: after the id, columns and values take turns. */
export type PatchRow = [id: string, ...columnsAndValues: FrameCell[]];
