/*
 * Decides, call by call, whether a tactic leads a formation and takes it through the tactic's
 * stages. A choice is picked first, then the running plan is kept or replaced, and only then does
 * the formation hold its anchor, break through or make staged moves. Progress lives in
 * f.personalPlan: stage -1 means not begun, enemy is the point of first contact, and done means
 * that the stages are used up. f.personalControl says who leads, and squad support keeps away
 * while it is set.
 */
import type {
  Actor,
  BattleState,
  Formation,
  MovementCommand,
  PersonalPlan,
  Point,
  TacticChoice,
} from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { orderedPlace } from '../../rules/formations/orderedPlace';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { regimentTactic } from '../../rules/loadout/regimentTactic';
import type { PersonalTacticalApi } from '../battleServices';
import { type Engagement, moveOnContact } from './contactMoves';

/** Enemies within this distance count when strengths are compared. */
const COUNTED = 500;
/** Seconds between two volleys of a formation that doesn't change its place. */
const VOLLEY_PAUSE = 7;
/** Seconds without contact after which a tactic is ready to begin again. */
const CONTACT_LOST = 4;
/**
 * Even a formation that has already arrived stays this many seconds in a stage.
 */
const SHORTEST_STAGE = 6;
const LONGEST_STAGE = 20;

/** Lets a formation fight by its tactic. True while the tactic, and not the ordinary rules, leads it. */
export function followTactic(
  s: BattleState,
  f: Formation,
  contact: Point | null,
  api: PersonalTacticalApi,
): boolean {
  // The plan is dropped without a call to restore, so no move is given here.
  if (f.incoming || f.jointSector) return giveUp(f);
  const command = f.hold || f.task === 'defend' ? 'defend' : f.orderTask || f.task;
  const { primary, conditional } = choicesFor(s, f, command);
  // A plan left over from an earlier choice must still get through to planFor, which ends it
  // properly.
  if (!primary && !conditional && !f.personalPlan) return false;
  const members = api.members(s, f);
  if (members.length === 0) return giveUp(f);
  const center = api.center(s, f);
  // This is judged anew on each call, so a change in strength can switch tactics in mid-fight; the
  // changed signature then makes planFor begin a new plan.
  const prefersConditional = conditional && applies(conditional, s, members, center, contact);
  const choice = prefersConditional ? conditional : primary;
  const tactic = choice?.id ?? 'support';
  // This comes before the exit for support, so that a formation which is not led still takes the
  // shape of its choice.
  const plan = planFor(s, f, command, tactic, choice?.shape, api);
  // Support in an advance that otherwise holds on contact: the formation stops all the same.
  const stops = tactic === 'support' && command === 'advance' && primary?.id === 'hold';
  if (tactic === 'support' && !stops) return release(f);
  f.personalControl = true;
  if (tactic === 'breakthrough') return breakThrough(s, f, contact, api);
  if (tactic === 'hold' && command === 'defend') return holdAnchor(s, f, plan, contact, api);

  if (contact) {
    plan.lastContact = s.elapsed;
    // The first point is kept while the enemy moves about. The centre is current, however, so each
    // stage takes its direction afresh.
    plan.enemy ??= { x: contact.x, y: contact.y };
  } else if (s.elapsed - (plan.lastContact ?? 0) >= CONTACT_LOST) {
    if (plan.stage >= 0) startOver(s, f, plan, api);
    return release(f);
  }
  // A finished plan stays done while contact lasts; otherwise the tactic would repeat itself
  // against the same enemy.
  if (!plan.enemy || plan.done) return release(f);
  const engagement = { s, f, command, center, enemy: plan.enemy };
  carryOn(stops ? 'hold' : tactic, plan, engagement, contact !== null, api);
  return true;
}

export function cancelTactic(f: Formation): void {
  f.personalPlan = null;
  f.personalControl = false;
}

function giveUp(f: Formation): boolean {
  if (f.personalPlan) cancelTactic(f);
  return false;
}

function release(f: Formation): boolean {
  f.personalControl = false;
  return false;
}

/** An officer's choice is all that counts under an officer. */
function choicesFor(s: BattleState, f: Formation, command: MovementCommand) {
  const profile = profileFor(s, f.networkOwner || '$local');
  const regiment = f.orphan ? 'roamer' : (f.number ?? 0);
  const led = f.officerTactics;
  const primary: Readonly<TacticChoice> | null =
    led?.[command] ?? regimentTactic(profile, regiment, command, 'primary');
  const conditional = led ? null : regimentTactic(profile, regiment, command, 'conditional');
  return { primary, conditional };
}

function applies(
  { condition }: Readonly<TacticChoice>,
  s: BattleState,
  members: readonly Actor[],
  center: Point,
  contact: Point | null,
): boolean {
  // Wounds count without contact too, and exactly half is not enough: 50 of 100 fails, 49 passes.
  if (condition === 'wounded') {
    let hp = 0;
    let maxHp = 0;
    for (const u of members) {
      hp += u.hp;
      maxHp += u.maxHp;
    }
    return hp < maxHp / 2;
  }
  if (!contact) return false;
  // Equal numbers meet neither this condition nor the next.
  if (condition === 'outnumbered') return enemiesAround(s, center) > members.length;
  if (condition === 'advantage') return enemiesAround(s, center) < members.length;
  return true;
}

function enemiesAround(s: BattleState, center: Point): number {
  let count = 0;
  for (const enemy of s.enemies) {
    const known = s.commandTeam === 1 ? enemy.enemyKnown : enemy.known;
    if (enemy.alive && known && distance(enemy, center) <= COUNTED) count++;
  }
  return count;
}

/** The running plan, or a new one when the order or the choice is another. */
function planFor(
  s: BattleState,
  f: Formation,
  command: MovementCommand,
  tactic: string,
  shape: string | undefined,
  api: PersonalTacticalApi,
): PersonalPlan {
  // For example, retreat in an advance without a shape gives "advance:retreat:".
  const signature = `${command}:${tactic}:${shape ?? ''}`;
  const revision = f.personalOrderRevision ?? 0;
  const running = f.personalPlan;
  if (running && running.signature === signature && (running.revision ?? 0) === revision) return running;
  if (running) {
    cancelTactic(f);
    api.restore(s, f);
  }
  const now = s.elapsed;
  // The copy keeps the anchor in place if the ordered point is changed later.
  const anchor = { ...(orderedPlace(f) ?? api.center(s, f)) };
  const plan: PersonalPlan = {
    signature,
    revision,
    anchor,
    stage: -1,
    at: now,
    lastContact: now,
    done: false,
    enemy: null,
  };
  f.personalPlan = plan;
  const offered = shape && shape !== f.orderShape && api.shapes[command].options.includes(shape);
  if (offered) {
    f.orderShape = shape as Formation['orderShape'];
    f.shape = f.orderShape;
    api.restore(s, f);
  }
  return plan;
}

function breakThrough(
  s: BattleState,
  f: Formation,
  contact: Point | null,
  api: PersonalTacticalApi,
): boolean {
  // No move is given here: the formation follows its own order, and the tactic leads until
  // arrival, with or without contact.
  if (api.arrived(s, f)) return release(f);
  fireInPassing(s, f, contact, api);
  return true;
}

function holdAnchor(
  s: BattleState,
  f: Formation,
  plan: PersonalPlan,
  contact: Point | null,
  api: PersonalTacticalApi,
): boolean {
  // The move is ordered once per plan; later calls only fire.
  if (plan.stage < 0) {
    plan.stage = 0;
    api.move(s, f, plan.anchor, null, true);
  }
  fireInPassing(s, f, contact, api);
  return true;
}

function fireInPassing(s: BattleState, f: Formation, contact: Point | null, api: PersonalTacticalApi): void {
  // The default of -99 lets the first volley go at once, even at time 0. The time is kept on the
  // formation, so a new plan does not shorten the pause.
  if (!contact || s.elapsed - (f.lastPassiveShot ?? -99) <= VOLLEY_PAUSE) return;
  api.fire(s, f);
  f.lastPassiveShot = s.elapsed;
}

function startOver(s: BattleState, f: Formation, plan: PersonalPlan, api: PersonalTacticalApi): void {
  api.restore(s, f);
  // The plan itself stays, with its anchor and signature, so the next contact starts at stage 0
  // without setting the shape again.
  plan.stage = -1;
  plan.enemy = null;
  plan.done = false;
}

function carryOn(
  tactic: string,
  plan: PersonalPlan,
  engagement: Engagement,
  inContact: boolean,
  api: PersonalTacticalApi,
): void {
  const { s, f } = engagement;
  const first = plan.stage < 0;
  // The first stage begins without waiting; each later one needs the stage before it to be over.
  if (!first && !isStageOver(tactic, plan, engagement, inContact, api)) return;
  plan.at = s.elapsed;
  plan.stage++;
  if (!moveOnContact(tactic, plan.stage, engagement, api)) {
    api.restore(s, f);
    plan.done = true;
  }
  if (first) api.fire(s, f);
}

/** Whoever holds does so while there is contact; other moves take the time that they take. */
function isStageOver(
  tactic: string,
  plan: PersonalPlan,
  { s, f }: Engagement,
  inContact: boolean,
  api: PersonalTacticalApi,
): boolean {
  // When contact breaks, hold moves on to a stage that it does not have, which sends the formation
  // back to its orders.
  if (tactic === 'hold') return !inContact;
  const age = s.elapsed - plan.at;
  // Arriving after 3 seconds ends the stage at 6, arriving after 12 ends it at 12, and never
  // arriving ends it at 20.
  return age >= SHORTEST_STAGE && (age >= LONGEST_STAGE || api.arrived(s, f));
}
