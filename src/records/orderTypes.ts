import type { CommandId, CommandOption, JointDefense, LayoutShape, MovementCommand } from './formationTypes';
import type { Area, Era, Point } from './geometryTypes';

/** An artillery zone that the player has marked. */
export interface FireZonePoint extends Area {
  /** Shared battles do without. */
  remaining?: number;
  markedAt: number;
}

/** What the next tap on the map means. Replaced by a new record whenever the mode changes. */
export type InputMode =
  | { kind: 'none' }
  | { kind: 'deployment'; ids: string[]; index: number; points?: Point[] }
  | { kind: 'formation'; id: string }
  | { kind: 'formations'; ids: string[] }
  | { kind: 'joint_defense' }
  | { kind: 'fire'; era?: Era | 'all'; points: FireZonePoint[] }
  | { kind: 'recon' }
  | { kind: 'rocket'; id: string }
  | { kind: 'rockets'; ids: string[]; index: number };

/** The input mode of one kind. */
export type ModeOf<K extends InputMode['kind']> = Extract<InputMode, { kind: K }>;

/** What an order may say beyond its point. Whatever is left out is as usual. */
export interface MapClickPlacement {
  /** The formations that it is for; without them it is for those who wait for the tap. */
  ids?: readonly string[];
  /** An order without a command is a rush. */
  command?: MovementCommand;
  /** The era's march shape, unless the order names another. */
  shape?: LayoutShape;
  heading?: number;
  pocketScale?: number;
  route?: Point[];
  /** An order with the same number as the last one only changes it. */
  orderId?: number | string;
  opening?: boolean;
  officer?: boolean;
  /** Lays the joint defence line of the era in command through the goal, whoever is named. */
  joint?: boolean;
}

/** An order for formations, whole and by itself: whoever gives it, it looks the same. */
export interface FormationOrder extends MapClickPlacement {
  ids: readonly string[];
  goal: Point;
}

export interface FormationOrderResult {
  id: string;
  near: boolean;
  command: MovementCommand;
  option: LayoutShape;
}

export type MapClickResult =
  | { kind: 'ignored' }
  | { kind: 'joint_defense'; x: number; count: number; era: Era }
  | { kind: 'deployment_target'; remaining: number }
  | { kind: 'deployment_complete'; remaining: number }
  | ({ kind: 'formation' } & FormationOrderResult)
  | { kind: 'formations'; orders: FormationOrderResult[] }
  | { kind: 'fire_duplicate'; count: number }
  | { kind: 'fire_point'; remaining: number }
  | { kind: 'fire_complete' }
  | { kind: 'recon' }
  | { kind: 'recon_unavailable' }
  | { kind: 'rocket_unavailable' }
  | { kind: 'rocket_batch'; id: string; queued: true; remaining: number }
  | { kind: 'rocket_queued'; id: string };

/** The command state of one era. */
export interface EraControls {
  command: CommandId;
  option: CommandOption;
  commandOptions: Record<CommandId, CommandOption>;
  movementOrder: { command: MovementCommand; option: LayoutShape };
  marchShape: LayoutShape;
  jointDefense: JointDefense | null;
}
