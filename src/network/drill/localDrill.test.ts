/*
 * Plays drills on the real battle model and compares the view that the page gets with the raw
 * battle beneath it. Each test starts through `drill`, sends commands by the session and lets time
 * pass with `play`. In the raw battle the player is team 1 and his actors are found in `enemies`;
 * in the view he is team 0. A list changed straight in the raw battle reaches the view's lists
 * only with the next tick or accepted command.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { endDelegation } from '../../battle/officers/delegation';
import { battleFaults } from '../../battle/testing/battleFaults';
import type { Actor, BattleState, LocalSession } from '../../records/battleTypes';
import type { LocalSideCheckpoint } from './drillTypes';
import { createDrill } from './localDrill';

/**
 * The token is there so that the test of saving can show that it gets lost.
 */
const ACCESS = { room: 'room', seed: 7, token: 'secret', player: 'p', name: 'P', faction: 'usa' };
/**
 * 100 ticks of 0.05 seconds make up the 5 seconds of the opening.
 */
const OPENING_TICKS = 100;

/**
 * `settings` travel with the access and win over the preferences: a `count` of 5 there replaces
 * the 2 here.
 */
function drill(settings: object = {}): { view: BattleState; session: LocalSession; raw: BattleState } {
  const preferences = { faction: 'random', enemyFaction: 'china', paint: 'sand', count: 2 } as const;
  return parts(createDrill(M, { ...ACCESS, settings }, preferences));
}

function parts(view: BattleState) {
  const session = view.localSession;
  if (!session) throw new Error('The drill has no session');
  return { view, session, raw: session.raw };
}

function play({ tick }: LocalSession, ticks: number): void {
  for (let i = 0; i < ticks; i++) tick(0.05);
}

test('the player chooses his first targets, and then his formations go there', () => {
  const { view, session, raw } = drill();
  expect(view).toMatchObject({ phase: 'targeting', events: [], count: 2 });
  // The third target is answered with true as well, but with two formations only the first two are
  // kept.
  for (const y of [396, 900, 1404]) expect(session.send({ type: 'battle.deploy', x: 1500, y })).toBe(true);
  // 99 ticks are 4.95 seconds, which leaves the 50 ms expected below.
  play(session, OPENING_TICKS - 1);
  const targets = [396, 900].map((y) => ({ x: 1500, y }));
  expect(view.networkOpening).toEqual({
    protocol: 2,
    remainingMs: 50,
    required: 2,
    submitted: 2,
    selected: true,
    target: targets[0],
    targets,
  });
  // The tick that ends the opening does not move the battle yet; its time starts with the one
  // after.
  play(session, 1);
  expect(view).toMatchObject({ phase: 'running', networkOpening: null });
  expect(raw.elapsed).toBe(0);
  expect(view.formations.map(({ goal }) => goal)).toEqual(
    targets.map((point) => expect.objectContaining(point)),
  );
  expect(session.send({ type: 'battle.deploy', x: 1500, y: 396 })).toBe(false);
  play(session, 1);
  expect(raw.elapsed).toBeCloseTo(0.05);
});

test('the player sees the right side as his own, in records that lead to the battle', () => {
  const { view, raw } = drill({ ownEra: '2030', enemyEra: '1970' });
  const own = raw.enemies[0];
  const foe = raw.units[0];
  // Both flags and the owner are set unevenly, so that the view has to show each of them
  // exchanged.
  Object.assign(foe, { known: true, enemyKnown: false, owner: 0 });
  const seen = view.units[0];
  expect(seen).toMatchObject({ id: own.id, team: 0, owner: 'p', era: '2030', paint: 'sand', x: own.x });
  // The same object is asked for, not an equal one: lists and index must agree on one record per
  // actor.
  expect(view.actorIndex.get(own.id)).toBe(seen);
  expect(view.actorIndex.get(foe.id)).toBe(view.enemies[0]);
  expect(view.enemies[0]).toMatchObject({ team: 1, owner: 1, known: false, enemyKnown: true });
  expect(JSON.parse(JSON.stringify(seen))).toMatchObject({ id: own.id, team: 0, owner: 'p', hp: own.hp });
  // Records of actors write through to the battle, unlike the copies of bases or wrecks.
  seen.hp = 1;
  expect(own.hp).toBe(1);
  expect(view).toMatchObject({ faction: 'usa', enemyFaction: 'china', eraChoices: ['2030', '1970'] });
  expect(view.commandBases?.[0]).toMatchObject({ id: 'base_1', team: 0 });
  expect(view.research.filter(({ team }) => team === 0).every(({ engineer }) => engineer.team === 0)).toBe(
    true,
  );
});

test('who gives up before the first step has lost, and no battle begins afterwards', () => {
  const { view, session, raw } = drill();
  expect(session.send({ type: 'battle.surrender' })).toBe(true);
  // One tick more than the opening takes: a battle that still began would show in `elapsed`.
  play(session, OPENING_TICKS + 1);
  expect(view).toMatchObject({ phase: 'defeat', networkOpening: null });
  expect(view.events.map(({ type }) => type)).toContain('match_finished');
  expect(raw.elapsed).toBe(0);
});

/** Puts a launcher of the right side on the field, which has none at the start. */
function launcher(raw: BattleState, fields: Partial<Actor> = {}): Actor {
  const gun = { ...raw.enemies[0], id: 'launcher', type: 'rocket', ammunition: 8, ...fields } as Actor;
  // It stands in the index alone, in none of the lists. A later launcher has the same id and so
  // replaces the one before.
  raw.actorIndex.set(gun.id, gun);
  return gun;
}

test('guns, launchers and aircraft follow the player’s commands', () => {
  const { view, session, raw } = drill();
  play(session, OPENING_TICKS + 1);
  const rocket = { type: 'battle.rocket', id: 'launcher', x: 900, y: 900 };
  const gun = launcher(raw);
  expect(session.send(rocket)).toBe(true);
  expect(gun.pendingFireArea).toMatchObject({ x: 900, y: 900 });
  expect(session.send({ type: 'battle.command', option: '火箭炮停火' })).toBe(true);
  expect(gun.pendingFireArea).toBe(null);
  // A dead launcher, one of the other side and an actor of another type: each is refused by an
  // error, not by false.
  for (const fields of [{ alive: false }, { team: 0 as const }, { type: 'vehicle' as const }]) {
    launcher(raw, fields);
    expect(() => session.send(rocket)).toThrow('火箭炮');
  }
  const points = Array.from({ length: 6 }, (_, i) => ({ x: 100 * i, y: 500 }));
  expect(session.send({ type: 'battle.artillery', points })).toBe(true);
  // Of the x values 0 to 500 the last three make up the zones of 2030. Five points are refused
  // below.
  expect(view.fires['2030'].zones.map(({ x }) => x)).toEqual([300, 400, 500]);
  expect(() => session.send({ type: 'battle.artillery', points: points.slice(1) })).toThrow('无效');
  session.send({ type: 'battle.command', option: '火炮停火' });
  expect(view.fires).toMatchObject({ '1970': { enabled: false }, '2030': { enabled: false } });
  const recon = { type: 'battle.recon', x: 900, y: 900 };
  // Two flights are granted, and the third request is answered with false.
  expect([1, 2, 3].map(() => session.send(recon))).toEqual([true, true, false]);
  expect(view.flights[0]).toMatchObject({ team: 0, owner: 'p' });
});

test('formations are ordered, regrouped and given up, and nothing is heard after the end', () => {
  const { view, session } = drill();
  play(session, OPENING_TICKS + 1);
  // A formation is selected first, so that regrouping has something to clear.
  view.selectedFormation = view.formations[0].id;
  expect(session.send({ type: 'battle.regroup', era: '1970', count: 3 })).toBe(true);
  // The next command is for all of them.
  expect(view).toMatchObject({ count: 3, formations: { length: 3 }, selectedFormation: null });
  const [{ id }] = view.formations;
  const order = {
    type: 'battle.order',
    ids: [id],
    x: 700,
    y: 700,
    heading: 0,
    command: 'rush',
    shape: '强盾',
  };
  expect(session.send(order)).toBe(true);
  // The goal is not quite the point that was sent: 700 becomes 708 on both axes.
  expect(view.formations[0]).toMatchObject({ goal: { x: 708, y: 708 }, orderTask: 'rush' });
  // A formation that is not his throws, while a command of an unknown type merely returns false.
  expect(() => session.send({ ...order, ids: ['someone'] })).toThrow('不能指挥');
  expect(session.send({ type: 'battle.unheard' })).toBe(false);
  expect(session.send({ type: 'battle.surrender' })).toBe(true);
  expect(view).toMatchObject({ phase: 'defeat', result: { outcome: 'defeat', reason: 'barracks_capture' } });
  session.dispose();
  expect(view.phase).toBe('closed');
  expect(session.send({ type: 'battle.deploy', x: 1, y: 1 })).toBe(false);
  // A tick after the end must pass without an error.
  session.tick(0.05);
});

test('a saved drill goes on where it stood, and its save admits to no room', () => {
  const { session } = drill();
  session.send({ type: 'battle.deploy', x: 1500, y: 396 });
  play(session, 50);
  // `structuredClone` throws on functions and shares no objects, so the save has to be plain data,
  // and the resumed drill can't lean on the old one.
  const resume = ({ checkpoint }: LocalSession) => {
    const saved = structuredClone(checkpoint()) as LocalSideCheckpoint;
    expect(saved.access).not.toHaveProperty('token');
    return parts(createDrill(M, saved.access, saved.preferences, saved));
  };
  const opening = resume(session);
  expect(opening.view.networkOpening).toMatchObject({ remainingMs: 2500, targets: [{ x: 1500, y: 396 }] });
  // 50 of these ticks finish the opening; the other 40 are the 2 seconds of battle expected below.
  play(opening.session, 90);
  const running = resume(opening.session);
  expect(running.view).toMatchObject({ phase: 'running', count: 2, playerPaint: 'sand' });
  expect(running.raw.elapsed).toBeCloseTo(2);
  const broken = { side: 1, record: null } as unknown as LocalSideCheckpoint;
  expect(() => createDrill(M, ACCESS, {}, broken)).toThrow('单机存档不完整');
});

test('officers take over for a player who is away, his waves too, and the battle stays sound', () => {
  const { view, session, raw } = drill({ count: 5, ownEra: '2030' });
  play(session, OPENING_TICKS + 600);
  const events = view.eventSequence;
  expect(M.delegate(view)).toBe(true);
  // `delegate` was given the view, yet its event has to count in the battle.
  expect(raw.eventSequence).toBe(events + 1);
  play(session, 40);
  // Index 1 is the player's side. Its clock is put forward so that his wave comes within the next
  // 60 ticks, which are 3 seconds.
  raw.reinforcementClocks = [0, 99.9];
  play(session, 60);
  expect(raw.enemyBatchId).toBe(1);
  // Formations without units are left out. It is a function because it is asked again after the
  // delegation has ended.
  const led = () => view.formations.filter((f) => view.units.some((u) => u.formationId === f.id));
  expect(led().every(({ officerId }) => officerId)).toBe(true);
  expect(view.eventSequence).toBe(raw.eventSequence);
  endDelegation(view);
  expect(led().some(({ officerId }) => !officerId)).toBe(true);
  play(session, 100);
  expect(battleFaults(raw)).toEqual([]);
});
