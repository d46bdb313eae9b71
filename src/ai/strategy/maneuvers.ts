import type { ManeuverKind, ManeuverState, MovementCommand, Point } from '../../records/battleTypes';
import { offset } from '../../rules/bearings';
import { distance } from '../../rules/distances';

export interface ManeuverRequest {
  kind: ManeuverKind;
  previous?: ManeuverState | null;
  center: Point;
  focus: Point;
  /** From the side's own barracks towards the opposing one. */
  direction: number;
  now: number;
  strategy: number;
  /** Place in the cooperation group; 0 leads. */
  slot: number;
  cooperation: number;
  /** An enemy is close. */
  contact: boolean;
}

/** Without a goal while a finished manoeuvre rests. */
export type ManeuverStep =
  | { state: ManeuverState; goal: null }
  | { state: ManeuverState; goal: Point; command: MovementCommand; tactic: string };

/** Seconds after which a manoeuvre begins anew, wherever it has got to. */
export const MANEUVER_LIFE = 90;
const FOCUS_DRIFT = 800;
const REST = 12;
const LONGEST_STAGE = 12;
const SHORTEST_STAGE = 2;
const WAYPOINT_REACH = 150;

/** Leads a formation on to the waypoint that it should walk to now. */
export function maneuverStep(request: ManeuverRequest): ManeuverStep {
  const running = continued(request);
  if (running?.done && request.now - running.at < REST) return { state: running, goal: null };
  const state = running && !running.done ? running : begun(request);
  if (isStageOver(state, request)) {
    state.stage++;
    state.at = request.now;
    state.done = state.stage >= WAYPOINTS[state.kind].length;
  }
  return { state, goal: waypoint(state, request), ...conduct(state, request.slot === 0) };
}

function continued({ kind, previous, strategy, focus, now }: ManeuverRequest): ManeuverState | null {
  if (!previous || previous.kind !== kind || previous.strategy !== strategy) return null;
  if (distance(previous.focus, focus) >= FOCUS_DRIFT || now - previous.startedAt >= MANEUVER_LIFE)
    return null;
  return { ...previous };
}

function begun({ kind, strategy, center, focus, now }: ManeuverRequest): ManeuverState {
  const anchor = { x: center.x, y: center.y };
  const about = { x: focus.x, y: focus.y };
  return { kind, strategy, anchor, focus: about, stage: 0, at: now, startedAt: now, done: false };
}

function isStageOver(state: ManeuverState, request: ManeuverRequest): boolean {
  const age = request.now - state.at;
  if (age >= LONGEST_STAGE) return true;
  if (age < SHORTEST_STAGE) return false;
  const baiting = state.kind === 'lure' || state.kind === 'feint' || state.kind === 'empty-fort';
  if (baiting && state.stage === 1 && request.contact) return true;
  return distance(request.center, waypoint(state, request)) < WAYPOINT_REACH;
}

function conduct(
  { kind, stage }: ManeuverState,
  leads: boolean,
): { command: MovementCommand; tactic: string } {
  if (kind === 'empty-fort' && stage >= 3) return { command: 'defend', tactic: 'hold' };
  if (kind === 'relief' && stage === 0 && leads) return { command: 'defend', tactic: 'hold' };
  if ((kind === 'lure' || kind === 'feint') && stage === 1 && leads) {
    return { command: 'advance', tactic: 'retreat' };
  }
  if (kind === 'snake') return { command: 'rush', tactic: 'breakthrough' };
  return { command: 'rush', tactic: stage >= 2 ? 'counter' : 'pincer' };
}

function waypoint(state: ManeuverState, request: ManeuverRequest): Point {
  const place = WAYPOINTS[state.kind][state.stage] ?? atFocus;
  return place(state, request);
}

type Waypoint = (state: ManeuverState, request: ManeuverRequest) => Point;

const atFocus = fromFocus(0);

/** The leader is the bait that pulls back while the others take the flanks. */
const bait: readonly Waypoint[] = [
  leadOr(fromFocus(-300), flank(-300, 340)),
  leadOr(({ anchor }, { direction }) => offset(anchor, direction, -250), flank(100, 360)),
  flank(160, 230),
  atFocus,
];

/** The leader shows himself before the empty place, the others lie in wait beside it. */
const gate = leadOr(fromFocus(-300), flank(40, 380));

/** Where the members of a group walk in each stage. */
const WAYPOINTS: Readonly<Record<ManeuverKind, readonly Waypoint[]>> = {
  snake: [bend(1 / 4, 180), bend(2 / 4, -180), bend(3 / 4, 180), atFocus],
  cutoff: [flank(-260, 340), flank(280, 340), fromFocus(280), atFocus],
  encircle: [ring(420), ring(240), atFocus],
  relief: [leadOr(fromFocus(-350), flank(220, 350)), leadOr(fromFocus(-190), flank(220, 270)), atFocus],
  carousel: [0, 1, 2, 3, 4, 5].map((stage) => ring(250, (stage * Math.PI) / 3)),
  'empty-fort': [gate, gate, flank(100, 230), atFocus],
  lure: bait,
  feint: bait,
};

function fromFocus(along: number): Waypoint {
  return ({ focus }, { direction }) => offset(focus, direction, along);
}

/** Even places of the group take the one side, odd ones the other. */
function flank(along: number, side: number): Waypoint {
  return ({ focus }, { direction, slot }) => offset(focus, direction, along, slot % 2 === 0 ? side : -side);
}

function leadOr(lead: Waypoint, others: Waypoint): Waypoint {
  return (state, request) => (request.slot === 0 ? lead : others)(state, request);
}

/** The group spreads evenly on a circle; the leader begins on the side from which they come. */
function ring(radius: number, turn = 0): Waypoint {
  return ({ focus }, { direction, slot, cooperation }) => {
    const angle = Math.PI + turn + (slot * 2 * Math.PI) / cooperation;
    return offset(focus, direction, radius * Math.cos(angle), radius * Math.sin(angle));
  };
}

/** A bend beside the straight way from the anchor to the focus. */
function bend(part: number, swing: number): Waypoint {
  return ({ anchor, focus }, { direction, slot, cooperation }) => {
    const way = { x: anchor.x + (focus.x - anchor.x) * part, y: anchor.y + (focus.y - anchor.y) * part };
    return offset(way, direction, 0, swing + (slot - (cooperation - 1) / 2) * 90);
  };
}
