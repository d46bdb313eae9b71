import type { Area, BattleState, Era, InputMode, Point } from '../../records/battleTypes';
import type { FormationFlash } from '../presentation/viewerTeams';

/** A circle on the map that confirms an order before the battle shows its effect. Page times in ms. */
export interface FireMark {
  point: Area;
  number: number;
  at: number;
  /** When the last shot of its batch was placed. */
  completedAt?: number | null;
}

export interface StrokeSample extends Point {
  world: Point;
}

/** A march route while it is drawn. */
export interface MarchStroke {
  mode: InputMode;
  era: Era;
  samples: StrokeSample[];
  active: boolean;
  dirty: boolean;
  nextDraw: number;
  path: Point[];
  width?: number;
}

/** An officer's badge that was tapped once; a second tap before `until` takes the regiment back. */
export interface TakeoverBadge {
  state: BattleState;
  id: string;
  until: number;
}

/** What the page remembers while the player gives orders. */
export interface OrderState {
  /** Era and regiments for which the panel was last built. */
  uiFormationKey: string;
  regroupGuard: string | null;
  /** A regiment was chosen by its badge and waits for a point. */
  badgeOrderSelected: boolean;
  badgeChoicesUntil: number;
  flashFormation: FormationFlash | null;
  officerBadgeChoice: boolean;
  takeoverBadge: TakeoverBadge | null;
  officerEra: Era | null;
  markerEraAt: number;
  /** By "x:y" of the point. */
  fireNumberMarks: Map<string, FireMark>;
  /** By launcher. */
  rocketMarkers: Map<string, FireMark>;
  stroke: MarchStroke | null;
  trail: { path: Point[]; until: number } | null;
}

export function orderState(): OrderState {
  return {
    uiFormationKey: '',
    regroupGuard: null,
    badgeOrderSelected: false,
    badgeChoicesUntil: 0,
    flashFormation: null,
    officerBadgeChoice: false,
    takeoverBadge: null,
    officerEra: null,
    markerEraAt: Number.NEGATIVE_INFINITY,
    fireNumberMarks: new Map(),
    rocketMarkers: new Map(),
    stroke: null,
    trail: null,
  };
}
