/*
 * Carries out the commands of the panel. The issue function checks the option, records it, closes
 * the open input mode and hands over to one of four paths: sharing out the forces, fire, the joint
 * line or movement. Fire mostly just opens an input mode that later taps on the map fill, while
 * movement changes the formations at once. Setting a march shape in a running battle comes back
 * into issue as a defend command, which does not set the shape again, so the circle ends there.
 */
import { cancelSupport } from '../../ai/squadSupport/supportTick';
import type {
  BattleState,
  CommandId,
  CommandOption,
  Formation,
  FormationShape,
  MovementCommand,
  ReinforceMode,
} from '../../records/battleTypes';
import { WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { ERAS } from '../../rules/eras';
import { emit } from '../events/eventLog';
import { COMMANDS } from '../state/battleTables';
import { endMerge } from '../state/endMerge';
import { centroid, commandedFormations } from '../state/forces';
import { livingLaunchers } from '../state/livingSupport';
import { cancelInput, chooseShape } from '../state/selection';
import { assignFormation } from '../stations/formationStations';
import { deployJointDefense } from '../stations/jointDefenseLine';
import { redistribute } from './redistributeForces';

/** Older names of the fire command's options. */
const FIRE_NAMES = new Map<string | undefined, CommandOption>([
  ['震慑', '火炮齐射'],
  ['火炮', '火炮齐射'],
  ['停火', '火炮停火'],
]);

/** Carries out a button of the command panel. */
export function issue(
  s: BattleState,
  command: CommandId,
  option?: CommandOption,
  replaceSequence = false,
): void {
  // Throws on a bad option before anything is changed, whatever the phase.
  const choice = checkedOption(s, command, option);
  if (s.phase !== 'running') return;
  // This already issues a defend command in the new shape, with its own event, before the advance
  // itself is recorded.
  if (command === 'advance' || command === 'rush') setMarchShape(s, choice);
  s.commandOptions[command] = choice;
  if (!replaceSequence) s.sequence++;
  s.command = command;
  s.option = choice;
  // Has to come before the branches below, since several of them open a new input mode that it
  // would close again.
  cancelInput(s);
  if (command === 'reinforce') redistribute(s, choice as ReinforceMode);
  else if (command === 'fire') issueFire(s, choice);
  else if (command === 'defend' && choice === '联防') holdJointLine(s);
  else orderMovement(s, command, choice as FormationShape);
  emit(s, 'command', { command, option: choice, sequence: s.sequence, replace: replaceSequence });
}

/** The shape of the orders to come. In a running battle the formations dig in with it at once. */
export function setMarchShape(s: BattleState, shape: string): boolean {
  const choice = COMMANDS.advance.options.find((option) => option === shape) as FormationShape | undefined;
  if (!choice) return false;
  chooseShape(s, choice);
  if (s.phase === 'running') issue(s, 'defend', choice);
  return true;
}

/** The formations that a command applies to. */
function selected(s: BattleState): Formation[] {
  return s.selectedFormation
    ? s.formations.filter((f) => f.id === s.selectedFormation)
    : commandedFormations(s);
}

function checkedOption(s: BattleState, command: CommandId, option?: CommandOption): CommandOption {
  // Looks at own keys only, so inherited names such as toString find no row.
  const row = Object.hasOwn(COMMANDS, command) ? COMMANDS[command] : undefined;
  const named = command === 'fire' ? (FIRE_NAMES.get(option) ?? option) : option;
  // Without an option the command repeats the choice last stored for it.
  const choice = named ?? (row && s.commandOptions[command]);
  if (!choice || !row?.options.includes(choice)) throw new Error('Invalid command option');
  return choice;
}

function issueFire(s: BattleState, option: CommandOption): void {
  if (option === '火炮停火') {
    for (const era of ERAS) s.fires[era].enabled = false;
    emit(s, 'artillery_ceasefire');
  } else if (option === '火箭炮') {
    const ids = [...livingLaunchers(s).keys()].sort(byNumber);
    // With no living launcher there is nothing to aim, so no mode opens.
    s.inputMode = ids.length > 0 ? { kind: 'rockets', ids, index: 0 } : { kind: 'none' };
  } else if (option === '侦察') {
    s.inputMode = { kind: 'recon' };
  } else {
    s.inputMode = { kind: 'fire', era: 'all', points: [] };
  }
}

/**
 * Compares digits as numbers, so that R2 comes before R10.
 */
const { compare: byNumber } = new Intl.Collator('en', { numeric: true });

function holdJointLine(s: BattleState): void {
  s.movementOrder = { command: 'defend', option: '联防' };
  // A line that exists already keeps its x; only the first one is laid at the mean of the units.
  deployJointDefense(s, s.jointDefense?.x ?? meanX(s));
  s.inputMode = { kind: 'joint_defense' };
}

/**
 * The mean x of the living units of the active era. Those still on their way to join are left out,
 * as they would pull the line towards them. With nobody to count it is the middle of the map,
 * which also avoids a division by zero.
 */
function meanX(s: BattleState): number {
  let sum = 0;
  let count = 0;
  for (const u of s.units) {
    if (u.era !== s.activeEra || u.alive === false || u.reinforcementJoining) continue;
    sum += u.x;
    count++;
  }
  return count > 0 ? sum / count : WIDTH / 2;
}

function orderMovement(s: BattleState, command: MovementCommand, shape: FormationShape): void {
  s.movementOrder = { command, option: shape };
  const formations = selected(s);
  for (const f of formations) {
    // A formation led by an officer goes on with his plan.
    if (f.officerId) continue;
    endMerge(s, f);
    f.jointSector = null;
    for (const u of s.units) {
      if (u.formationId !== f.id) continue;
      cancelSupport(u, s.elapsed);
      u.demolition = null;
      u.armorAssault = null;
      u.armorTargetId = null;
      u.armorReadyAt = s.elapsed + 1;
    }
    changeTask(s, f, command, shape);
    // The anchor was set by changeTask just before: the centre of the formation for defenders,
    // null for the others.
    assignFormation(s, f, f.defenseAnchor);
  }
  // The next tap belongs to the same formations. A single one gets the mode formation, while
  // several, or none, get a list.
  s.inputMode =
    formations.length === 1
      ? { kind: 'formation', id: formations[0].id }
      : { kind: 'formations', ids: formations.map((f) => f.id) };
}

/** Defenders dig in where they stand; the others march on to their goal in the new shape. */
function changeTask(s: BattleState, f: Formation, command: MovementCommand, shape: FormationShape): void {
  f.orderTask = command;
  f.task = command;
  f.placedMarch = false;
  f.orderShape = shape;
  f.shape = shape;
  // Takes the march shape, which may differ from the shape held now, as when a selected formation
  // digs in with another one.
  f.arrivalShape = s.marchShape;
  f.heldOffsets = null;
  f.stageTime = s.elapsed;
  f.lastContact = null;
  if (command === 'defend') {
    f.defenseAnchor = centroid(s, f);
    f.defenseFacing = 0;
    f.stage = 'defend_hold';
    f.hold = true;
  } else {
    f.defenseAnchor = null;
    f.stage = command;
    // The goal is not touched here, so a formation whose last order was to a point close by goes
    // on holding.
    f.hold = f.nearTarget === true;
  }
}
