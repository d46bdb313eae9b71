import type {
  BattleState,
  EraControls,
  Formation,
  FormationShape,
  MapClickResult,
  PerEra,
  Team,
} from '../../records/battleTypes';
import type { BattleOrder, OfficerAction, Unchecked } from '../../records/orderPackets';
import { assignOfficer, recallOfficers } from '../officers/assignOfficer';
import { balanceOfficers } from '../officers/balanceOfficers';
import { applyPersonal } from '../officers/personalProfiles';
import { giveOrder } from '../orders/giveOrder';
import { commandView, sync } from '../state/commandView';
import { selectFormation } from '../stations/orderPreviews';
import { type CheckedOrder, checkOrder } from './checkOrder';

export type OrderResult =
  | MapClickResult
  | { kind: 'personal_configured' }
  | { kind: `officer_${OfficerAction}`; id: string }
  | { kind: 'ignored'; id: string };

/** Carries out a player's order for the formations that are his; a refusal is thrown with its text for him. */
export function order(
  s: BattleState,
  team: Team,
  allowed: readonly string[],
  value: Unchecked<BattleOrder>,
  controls: PerEra<EraControls>,
): OrderResult {
  const forms = ownedFormations(s, team, allowed);
  const checked = checkOrder(value, forms);
  if (value.personal != null) takeLoadout(s, team, forms, value.personal);
  if (value.configureOnly === true) return { kind: 'personal_configured' };
  const officers = value.officerAction != null;
  const view = commandView(s, team, officers ? sideFormations(s, team) : forms, controls);
  view.activeEra = checked.era;
  const result = officers ? commandOfficer(view, checked.ids, value) : sendFormations(view, checked);
  sync(s, view);
  return result;
}

/** Selects one of the player's formations; an arriving group becomes a numbered formation with it. */
export function promote(
  s: BattleState,
  team: Team,
  allowed: readonly string[],
  id: unknown,
  controls: PerEra<EraControls>,
): number | null {
  const forms = ownedFormations(s, team, allowed);
  const form = forms.find((f) => f.id === id);
  if (!form) throw new Error('不能指挥其他玩家的兵团');
  const view = commandView(s, team, forms, controls);
  selectFormation(view, form.id);
  sync(s, view);
  return form.number;
}

/** All formations of a side. */
export function sideFormations(s: BattleState, team: Team): Formation[] {
  return team === 1 ? (s.networkEnemyFormations ?? []) : s.formations;
}

function ownedFormations(s: BattleState, team: Team, allowed: readonly string[]): Formation[] {
  return sideFormations(s, team).filter((f) => allowed.includes(f.id));
}

/** The units that an owner chose for his regiments at the start stay as they are. */
function takeLoadout(s: BattleState, team: Team, forms: readonly Formation[], personal: object): void {
  const [owner, ...others] = new Set(forms.flatMap((f) => f.networkOwner || []));
  if (!owner || others.length > 0) throw new Error('个人战术必须属于同一个玩家');
  const profiles = s.personalProfiles;
  const roster = profiles && Object.hasOwn(profiles, owner) ? profiles[owner].roster : {};
  applyPersonal(s, team, owner, { ...personal, roster });
}

function commandOfficer(
  view: BattleState,
  ids: readonly string[],
  { officerAction: action, officerEra }: Unchecked<BattleOrder>,
): OrderResult {
  if (!isOfficerAction(action) || ids.length !== 1) throw new Error('无效副官指令');
  if (officerEra != null && officerEra !== '1970' && officerEra !== '2030') throw new Error('无效调拨年代');
  const [id] = ids;
  const owner = view.formations.find((f) => f.id === id)?.networkOwner;
  if (!owner && (action === 'balance' || action === 'recall')) throw new Error('无效副官所有权');

  const before = view.formations.length;
  let done: boolean;
  if (action === 'recall') done = recallOfficers(view, owner);
  else if (action === 'balance') done = balanceOfficers(view, owner, officerEra ? { era: officerEra } : {});
  else done = assignOfficer(view, id, action === 'takeover');
  if (!done) return { kind: 'ignored', id };
  // Whatever was asked for: a new detachment means that forces have been shared out.
  return { kind: `officer_${view.formations.length > before ? 'balance' : action}`, id };
}

function isOfficerAction(action: unknown): action is OfficerAction {
  return action === 'assign' || action === 'takeover' || action === 'balance' || action === 'recall';
}

function sendFormations(view: BattleState, order: CheckedOrder): MapClickResult {
  const { x, y, sequence, ...manner } = order;
  const opening = sequence === 0;
  // His next orders take the same shape, also those that name none.
  view.marchShape = order.shape;
  const result = giveOrder(view, { ...manner, goal: { x, y }, orderId: sequence, opening });
  if (opening) restoreDefaults(view.eraControls[view.activeEra]);
  return result;
}

const OPENING_SHAPE: FormationShape = '强盾';

/** The opening orders keep the present arrangement; the player's own begin with the shield. */
function restoreDefaults(controls: EraControls): void {
  controls.marchShape = OPENING_SHAPE;
  controls.commandOptions.advance = OPENING_SHAPE;
  controls.commandOptions.defend = OPENING_SHAPE;
  controls.commandOptions.rush = OPENING_SHAPE;
  controls.movementOrder.option = OPENING_SHAPE;
}
