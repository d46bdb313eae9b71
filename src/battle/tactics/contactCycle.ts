import type { Area, BattleState, Formation, FormationStage, Point } from '../../records/battleTypes';
import { fireFormation } from '../fire/unitFire';
import { assignFormation } from '../stations/formationStations';

/** Seconds that a formation fires, pulls back and probes forward in turn. */
const STAGE_SECONDS = 2.5;

interface Turn {
  stage: FormationStage;
  /** How far the stations move toward the contact, from the defence anchor. */
  toward: number;
}

/** What follows a stage of the fight. After the last one it starts again, or ends when nobody is left. */
const TURNS: Partial<Record<FormationStage, Turn>> = {
  defend_fire: { stage: 'defend_reload', toward: -28 },
  defend_reload: { stage: 'defend_probe', toward: 22 },
};

/** A formation in contact stops, fires, and then keeps pulling back and probing forward. */
export function followContact(s: BattleState, f: Formation, center: Point, contact: Area): void {
  f.lastContact = { x: contact.x, y: contact.y };
  if (!f.stage.startsWith('defend') || f.stage === 'defend_move') {
    f.defenseAnchor = f.task === 'advance' ? toward(center, contact, -45) : { x: center.x, y: center.y };
    f.shape = f.orderShape;
    fireFrom(s, f, f.defenseAnchor, false);
  } else if (f.stage === 'defend_hold') {
    fireFrom(s, f, f.defenseAnchor, true);
  } else if (hasRunItsTime(s, f)) {
    const turn = TURNS[f.stage];
    if (turn) takeTurn(s, f, turn, contact);
    else fireFrom(s, f, f.defenseAnchor, true);
  }
}

/** A formation that was only stopped by a fight goes on with its order. */
export function resumeOrder(s: BattleState, f: Formation): boolean {
  if (!f.stage.startsWith('defend') || f.stage === 'defend_move') return false;
  if (f.hold || f.task === 'rush' || !f.goal) return false;
  const defends = f.task === 'defend';
  f.defenseAnchor = defends ? { x: f.goal.x, y: f.goal.y } : null;
  f.shape = f.orderShape;
  enterStage(s, f, defends ? 'defend_move' : 'advance');
  assignFormation(s, f, f.goal);
  return true;
}

/** After a fight the formation goes through the stages that are left, without fire, and then holds. */
export function windDown(s: BattleState, f: Formation): void {
  if (!f.stage.startsWith('defend') || f.stage === 'defend_hold' || f.stage === 'defend_move') return;
  if (!hasRunItsTime(s, f)) return;
  takeTurn(s, f, TURNS[f.stage] ?? { stage: 'defend_hold', toward: 0 }, f.lastContact);
}

export function enterStage(s: BattleState, f: Formation, stage: FormationStage): void {
  f.stage = stage;
  f.stageTime = s.elapsed;
}

function fireFrom(s: BattleState, f: Formation, anchor: Point | null, preserve: boolean): void {
  enterStage(s, f, 'defend_fire');
  assignFormation(s, f, anchor, preserve);
  fireFormation(s, f);
}

function takeTurn(s: BattleState, f: Formation, turn: Turn, contact: Point | null): void {
  const anchor = f.defenseAnchor ?? f.goal;
  enterStage(s, f, turn.stage);
  assignFormation(s, f, anchor && toward(anchor, contact, turn.toward), true);
}

function hasRunItsTime(s: BattleState, f: Formation): boolean {
  return s.elapsed - f.stageTime >= STAGE_SECONDS;
}

/** The point moved toward another, or along +x when there is none. */
function toward(from: Point, to: Point | null, distance: number): Point {
  const angle = to ? Math.atan2(to.y - from.y, to.x - from.x) : 0;
  return { x: from.x + Math.cos(angle) * distance, y: from.y + Math.sin(angle) * distance };
}
