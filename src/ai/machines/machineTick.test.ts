/*
 * Plays short battles on a small match and checks what the machines do as time passes: whose turn
 * it is to patrol, hops, marking, shields, bombs, reloads, and fire without a vehicle. A test
 * builds a squad at one fixed place, sets tanks at chosen distances and lets the clock run in
 * steps of 0.1 second. Routing is replaced by a straight line to the goal, so the way there does
 * not depend on the ground. Several tests write fields of the vehicle or of a patrol directly, to
 * start from the middle of a situation or to hold off a further patrol.
 */
import { describe, expect, test } from 'vitest';
import { modernTickApi } from '../../battle/serviceTables';
import { machineSquad } from '../../battle/testing/machineSquad';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { Actor, BattleState, FactionId, Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import type { ModernTickApi } from '../battleServices';
import type { Machine } from './machineCatalogue';
import { home, standingGround } from './machineRoutes';
import { tickMachines } from './machineTick';

/**
 * The squad's starting place; distances in the tests count from here, so a tank at x 2920 is 720
 * away.
 */
const PLACE = { x: 2200, y: 1200 };

/**
 * The real services, with routing alone replaced.
 */
const api: ModernTickApi = {
  ...modernTickApi,
  // A path of one point with pathIndex 0 means under way. Without a point the actor keeps the goal
  // and path it had.
  routeTo(_s, a, p) {
    if (p) Object.assign(a, { goal: { x: p.x, y: p.y }, path: [p], pathIndex: 0 });
  },
};

/** Everybody goes straight to his goal, 200 a second. */
function walk(a: Actor): void {
  // An index at the end of the path means arrived, or never sent anywhere.
  if (a.pathIndex === a.path.length) return;
  const away = distance(a, a.goal);
  // 20 a step is 200 a second: from 50 away the share is 0.4, and from 20 or less it is 1, which
  // lands exactly on the goal. The inner maximum avoids a division by zero at the goal itself.
  const share = Math.min(1, 20 / Math.max(1, away));
  a.x += (a.goal.x - a.x) * share;
  a.y += (a.goal.y - a.y) * share;
  if (share === 1) a.pathIndex = 1;
}

/**
 * The tests pick machines by index: 0 is a drone in the Chinese squad, and 3 and 4 are the two
 * that take turns on patrol.
 */
function squadOf(faction: FactionId) {
  const s = emptyMatch();
  return { s, ...machineSquad(s, 0, faction, PLACE) };
}

/** A tank that both sides see. */
function enemyAt(s: BattleState, { x, y }: Point): Actor {
  return Object.assign(field(s, 1, { type: 'vehicle', role: 'tank' }), { x, y, known: true });
}

/**
 * The clock moves first, then the machines act, then everybody walks, so the watcher sees the
 * finished step. The step equals the interval that tickMachines sets between two ticks.
 */
function play(s: BattleState, seconds: number, watch?: () => void): void {
  for (let step = 0; step < Math.round(seconds / 0.1); step++) {
    s.elapsed += 0.1;
    tickMachines(s, api);
    for (const a of s.units) walk(a);
    watch?.();
  }
}

function shotsOf(s: BattleState, machine: Machine) {
  return s.projectiles.filter((p) => p.unitId === machine.id);
}

/** Makes the machine the one whose turn it is, at once. */
function sendOut(vehicle: Actor, machine: Machine): void {
  vehicle.modernPatrolAt = 0;
  // The cursor counts patrols from the first patrolling slot: slot 3 needs 0 and slot 4 needs 1.
  vehicle.modernPatrolCursor = (machine.escortSlot ?? 0) - 3;
}

test('the balls of a squad patrol in turn, one at a time, and each fires five rounds', () => {
  const { s, vehicle, machines } = squadOf('china');
  enemyAt(s, { x: 2920, y: 1200 });
  enemyAt(s, { x: 3090, y: 1200 });
  const patrols: { slot: number; from: number; to: number }[] = [];
  let out: Machine | undefined;
  play(s, 40, () => {
    const now = machines.filter((machine) => machine.machinePatrol);
    expect(now.length).toBeLessThan(2);
    // The same machine as in the last step, or still nobody: no patrol has begun or ended.
    if (now[0] === out) return;
    // A patrol still under way at the end keeps 0 here, which is how the count of rounds below
    // leaves it out.
    if (out) patrols[patrols.length - 1].to = s.elapsed;
    [out] = now;
    if (out) patrols.push({ slot: out.escortSlot ?? 0, from: s.elapsed, to: 0 });
  });
  expect(patrols[0].from).toBeLessThan(5.2);
  expect(patrols.slice(0, 4).map(({ slot }) => slot)).toEqual([3, 4, 3, 4]);
  // The pause is the interval that comeBack puts on the vehicle's clock when a machine is home;
  // with 0 digits the comparison allows half a second either way.
  expect(patrols[1].from - patrols[0].to).toBeCloseTo(3, 0);
  expect(vehicle.modernPatrolCursor).toBe(patrols.length);
  expect(machines[0].machinePatrol).toBeFalsy();
  const sticky = s.projectiles.filter(({ kind }) => kind === 'sticky');
  expect(sticky.length).toBe(5 * patrols.filter(({ to }) => to > 0).length);
  expect(sticky[0]).toMatchObject({ fixedDamage: 50, damageMultiplier: 1, armorFraction: 0 });
});

describe('a frog', () => {
  function markingFrog() {
    const { s, vehicle, machines } = squadOf('usa');
    const frog = machines[3];
    // The three tanks stand 700, 850 and 900 from the vehicle; the nearest must stay unmarked.
    const near = enemyAt(s, { x: 2900, y: 1200 });
    const first = enemyAt(s, { x: 3050, y: 1200 });
    const second = enemyAt(s, { x: 3100, y: 1200 });
    sendOut(vehicle, frog);
    play(s, 6, () => {
      // From the moment the frog has its mark the vehicle has battle support as well, and the
      // volley is still expected in full.
      if (frog.machinePatrol?.mark) vehicle.battleSupport = {} as Actor['battleSupport'];
    });
    return { s, frog, near, first, second };
  }

  test('hops ahead, marks its targets and shares five missiles out among them', () => {
    const { s, frog, near, first, second } = markingFrog();
    expect(s.targetBeams?.map(({ targetId }) => targetId)).toEqual([first.id, second.id]);
    expect(first.frogMarkedAt).toBeGreaterThan(0);
    expect(near.frogMarkedAt).toBeUndefined();
    const { id: a } = first;
    const { id: b } = second;
    // The missiles go round the marked targets in order, so with two targets the first gets three
    // and the second two.
    expect(shotsOf(s, frog).map(({ targetId }) => targetId)).toEqual([a, b, a, b, a]);
  });

  test('is on the ground at both ends of a hop and 80 high between them', () => {
    const { s, vehicle, machines } = squadOf('usa');
    const frog = machines[3];
    sendOut(vehicle, frog);
    let height = 0;
    play(s, 5, () => {
      height = Math.max(height, frog.jumpHeight ?? 0);
      // The patrol on the ground begins only when the last hop is over, since goOut waits while
      // the frog has any height.
      if (frog.machinePatrol?.stage === 'patrol') expect(frog.jumpHeight).toBe(0);
    });
    // Height is read once in 0.1 second, so the very top of a hop may fall between two readings;
    // hence a range below 80 and not 80 itself.
    expect(height).toBeGreaterThan(78);
    expect(height).toBeLessThanOrEqual(80);
  });

  test('comes down when an order takes its patrol from it in the middle of a hop', () => {
    const { s, vehicle, machines } = squadOf('usa');
    const frog = machines[3];
    sendOut(vehicle, frog);
    // Goes on in single steps until the frog has left the ground, however long that takes.
    while (!frog.jumpHeight) play(s, 0.1);
    // With the patrol gone nothing would carry the hop to its end, so followVehicle has to bring
    // the frog down.
    Object.assign(frog, { machinePatrol: null, commandActive: true });
    vehicle.modernPatrolAt = 99;
    play(s, 0.1);
    expect(frog.jumpHeight).toBe(0);
  });

  test('that lags behind a moving vehicle is not sent ahead', () => {
    const { s, vehicle, machines } = squadOf('usa');
    for (const frog of machines.slice(3)) Object.assign(frog, { x: PLACE.x - 61, machineRouteAt: 99 });
    sendOut(vehicle, machines[3]);
    // Both checks use the same frogs, put 61 behind the vehicle; lowering the speed from 2 to 1 is
    // what lets the frog go.
    vehicle.currentSpeed = 2;
    play(s, 0.1);
    expect(machines[3].machinePatrol).toBeFalsy();
    vehicle.currentSpeed = 1;
    play(s, 0.1);
    expect(machines[3].machinePatrol).toBeTruthy();
  });
});

test('a crawler empties its magazine into one target, but fires once at a laboratory', () => {
  const fired = (prepare: (s: BattleState) => void) => {
    const { s, vehicle, machines } = squadOf('soviet');
    prepare(s);
    sendOut(vehicle, machines[3]);
    play(s, 8, () => {
      // Comes after the first tick, which still finds the 0 from sendOut and starts the patrol.
      // From then on it overwrites the time that comeBack sets, so the count covers one patrol and
      // not two.
      vehicle.modernPatrolAt = 99;
    });
    return shotsOf(s, machines[3]).length;
  };
  const tanks = (s: BattleState) => {
    enemyAt(s, { x: 2800, y: 1200 });
    enemyAt(s, { x: 3000, y: 1200 });
  };
  expect(fired(tanks)).toBe(75);
  const laboratory = (s: BattleState) => {
    Object.assign(s.research[0], { x: 3000, y: 1200, status: 'researching', known: true, owner: 1, team: 1 });
    // A tank nearer than the laboratory is there too, and still a single round is fired.
    enemyAt(s, { x: 2800, y: 1200 });
  };
  expect(fired(laboratory)).toBe(1);
});

test('a shield car stands towards the nearest distant enemy and fires over its shield', () => {
  const { s, machines } = squadOf('middle_east');
  const car = machines[3];
  // One tick is enough to give the car its watch, with a reach somewhere from 90 to 110.
  play(s, 0.1);
  const watch = car.machinePatrol;
  expect(watch?.reach).toBeGreaterThanOrEqual(90);
  expect(watch?.reach).toBeLessThanOrEqual(110);
  // From there the distant enemy is still far enough away.
  Object.assign(watch ?? {}, { reach: 93 });
  Object.assign(car, { ...PLACE, path: [], shieldTrackAt: 0 });
  enemyAt(s, { x: PLACE.x, y: PLACE.y + 400 });
  // Seen from the car's place 93 ahead of the vehicle, the two tanks are 307 and 502 away.
  enemyAt(s, { x: PLACE.x, y: PLACE.y + 595 });
  play(s, 4);
  expect(car.shieldActive).toBe(true);
  // Both tanks lie straight along positive y, which is a heading of a quarter turn.
  expect(car.shieldHeading).toBeCloseTo(Math.PI / 2);
  expect(distance(car, { x: PLACE.x, y: PLACE.y + 93 })).toBeLessThan(1);
  expect(shotsOf(s, car).length).toBeGreaterThanOrEqual(9);
  expect(shotsOf(s, car)[0]).toMatchObject({ kind: 'lab_cannon', fixedDamage: 8 });
  // A shield without strength has to come down on the very next tick.
  car.shieldHp = 0;
  play(s, 0.1);
  expect(car.shieldActive).toBe(false);
  // One beyond the leash of 420, so the watch turns into a return. Back at its station the car
  // gains a fifth of its full strength once: 80 of 400, from 300 to 380.
  Object.assign(car, { hp: 300, x: PLACE.x + 421 });
  play(s, 3);
  expect(car.hp).toBe(380);
});

test('without their vehicle machines drop everything and fire from where they are', () => {
  const { s, vehicle, machines } = squadOf('china');
  enemyAt(s, { x: PLACE.x + 450, y: PLACE.y });
  enemyAt(s, { x: PLACE.x + 550, y: PLACE.y });
  const ball = machines[3];
  // States that belong to a squad's work; a ball on its own must shed them in its first tick, or
  // it would stay in the air or keep a patrol that nobody ends.
  const busy = { jumpHeight: 40, shieldActive: true, weaponRaised: { until: 0 } };
  Object.assign(ball, { ...busy, machinePatrol: { stage: 'outbound' } });
  vehicle.alive = false;
  play(s, 6);
  const idle = { jumpHeight: 0, shieldActive: false, weaponRaised: null, machinePatrol: null };
  expect(ball).toMatchObject({ ...PLACE, ...idle });
  const times = shotsOf(s, ball).map(({ start }) => start);
  expect(times.length).toBe(5);
  // Five rounds have four gaps, and a machine fires at most once in a tick: 4 times 0.1 second.
  expect(times[4] - times[0]).toBeCloseTo(0.4);
  play(s, 1);
  // The second five show that the magazine is filled again without a vehicle to return to.
  expect(shotsOf(s, ball).length).toBe(10);
  // The key is side and formation. Side 0 gets heading 0, side 1 would get half a turn.
  expect(s.machineAnchors?.get('0:squad_0')).toMatchObject({ heading: 0, alive: true });
});

test('a shield car that has lost its vehicle hits as often as its cannon does, whatever its last round did', () => {
  const { s, vehicle, machines } = squadOf('middle_east');
  enemyAt(s, { x: PLACE.x + 450, y: PLACE.y });
  enemyAt(s, { x: PLACE.x + 550, y: PLACE.y });
  const car = machines[3];
  // Left in place, this value would settle the rounds that follow; actAlone clears it for shield
  // cars before they fire.
  car.forcedHit = false;
  vehicle.alive = false;
  play(s, 30);
  const accurate = shotsOf(s, car).filter((p) => p.accurate);
  expect(accurate.length).toBeGreaterThan(0);
  // Some rounds hit and some miss, so neither result has stuck.
  expect(accurate.length).toBeLessThan(shotsOf(s, car).length);
});

describe('a patrol ends', () => {
  // The limit itself still counts as within reach; one more ends the patrol. A frog has a longer
  // leash than the others.
  test.each<[string, FactionId, number, 'outbound' | 'return']>([
    ['not yet at 420', 'china', 420, 'outbound'],
    ['beyond 420', 'china', 421, 'return'],
    ['for a frog not yet at 800', 'usa', 800, 'outbound'],
    ['for a frog beyond 800', 'usa', 801, 'return'],
  ])('%s from the vehicle', (_case, faction, away, stage) => {
    const { s, vehicle, machines } = squadOf(faction);
    const machine = machines[3];
    s.elapsed = 1;
    // The target is 100 further on, beyond the 25 that count as arrived, and the patrol has just
    // begun, so nothing but the leash can change the stage.
    const target = { x: PLACE.x + away + 100, y: PLACE.y };
    Object.assign(machine, {
      x: PLACE.x + away,
      machineRouteAt: 99,
      machinePatrol: { stage: 'outbound', start: 1, heading: 0, reach: 300, target, speed: 4 },
    });
    vehicle.modernPatrolAt = 99;
    play(s, 0.1);
    expect(machine.machinePatrol?.stage).toBe(stage);
  });

  test('with a reload when rounds are left over', () => {
    const { s, vehicle, machines } = squadOf('india');
    const moto = machines[3];
    // One round fired and one left: the leftover is given up and a full reload starts. The first
    // tick is at 0.1, so 6 seconds of reload end at 6.1 and the 3 seconds until the next patrol at
    // 3.1.
    const job = { stage: 'return', start: 0, heading: 0, reach: 300, target: PLACE, speed: 2, shots: 1 };
    Object.assign(moto, { x: PLACE.x - 42, machineAmmo: 1, machinePatrol: job });
    play(s, 0.1);
    expect(moto).toMatchObject({ machineAmmo: 0, machinePatrol: null });
    expect(moto.machineReloadAt).toBeCloseTo(6.1);
    expect(vehicle.modernPatrolAt).toBeCloseTo(3.1);
  });

  test.each([
    ['there', (place: Point) => place],
    ['as near as it can stand', standingGround],
  ])('when a machine whose place behind its vehicle is closed ground is %s', (_, reach) => {
    const { s, vehicle, machines } = squadOf('china');
    const ball = machines[3];
    // Here the ball's station falls on closed ground. Standing on the station or on the nearest
    // ground open to it must both count as home; otherwise the patrol would never end and the
    // squad's next machine would never go.
    Object.assign(vehicle, { x: 1120, y: 740 });
    const place = reach(home(ball, vehicle));
    Object.assign(ball, { ...place, machineRouteAt: 99, machinePatrol: { stage: 'return', speed: 4 } });
    play(s, 0.1);
    expect(ball.machinePatrol).toBeNull();
  });
});

test('an order keeps a machine where it is: it patrols on the spot', () => {
  const { s, vehicle, machines } = squadOf('china');
  const ball = machines[3];
  const place = { x: PLACE.x + 200, y: PLACE.y + 50 };
  Object.assign(ball, { ...place, commandActive: true });
  sendOut(vehicle, ball);
  play(s, 0.1);
  // Under an order the way out is cut short at once, and the target becomes the ball's own
  // position.
  expect(ball.machinePatrol).toMatchObject({ stage: 'patrol', target: place });
  // The return ends on the spot as well, because a machine held by an order needn't reach its
  // station.
  play(s, 6);
  expect(ball).toMatchObject({ ...place, machinePatrol: null });
});

test('a drone drops its one bomb where a moving tank will be, and flies back', () => {
  const { s, vehicle, machines } = squadOf('china');
  const drone = machines[0];
  const tank = enemyAt(s, { x: PLACE.x + 900, y: PLACE.y });
  // Speed and heading serve the drone's aim; walk ignores them, so the tank itself stays put.
  Object.assign(tank, { heading: Math.PI / 2, currentSpeed: 20 });
  vehicle.modernPatrolAt = 99;
  play(s, 10);
  const [bomb] = s.projectiles.filter(({ kind }) => kind === 'drone_bomb');
  expect(bomb).toMatchObject({ canDamageLabs: true, sourceHeight: 90, guided: false });
  expect(bomb.duration).toBeGreaterThanOrEqual(1.6);
  // The aim leads by speed times fall time: a fall of 1.6 seconds would put the bomb 32 further
  // along y.
  expect(bomb.target).toMatchObject({ x: tank.x, y: tank.y + 20 * bomb.duration });
  expect(drone).toMatchObject({ bombs: 0, bombRun: false, x: PLACE.x - 28, y: PLACE.y - 24 });
  expect(s.projectiles.filter(({ kind }) => kind === 'drone_bomb').length).toBe(1);
});

test('a helicopter shows itself by firing and over a barracks', () => {
  const { s, vehicle, machines } = squadOf('europe');
  const [helicopter, other] = machines.slice(3);
  const { x, y, captureRadius } = s.bases[1];
  vehicle.alive = false;
  // Exactly on the rim of the barracks' circle, which still counts as over it. The tick at 0.1
  // reveals it for 0.2 second more.
  Object.assign(other, { x: x - captureRadius, y });
  play(s, 0.1);
  expect(helicopter.revealedUntil).toBeUndefined();
  expect(other.revealedUntil).toBeCloseTo(0.3);
  enemyAt(s, { x: PLACE.x + 450, y: PLACE.y });
  enemyAt(s, { x: PLACE.x + 550, y: PLACE.y });
  play(s, 1);
  expect(helicopter.revealedUntil).toBeCloseTo(shotsOf(s, helicopter)[0].start + 3);
});
