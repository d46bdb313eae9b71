import type { CommandId, CommandOption, JointDefense, LayoutShape, MovementCommand } from './formationTypes';
import type { Area, Era, Point } from './geometryTypes';

/** An artillery zone that the player has marked. */
export interface FireZonePoint extends Area {
  remaining: number;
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

export interface MapClickPlacement {
  /** A map order without a command is a rush. */
  command?: MovementCommand;
  shape?: LayoutShape;
  heading?: number;
  pocketScale?: number;
  route?: Point[];
  orderId?: number | string;
  opening?: boolean;
  officer?: boolean;
  joint?: boolean;
  y?: number;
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
