/*
 * Lets each researching laboratory fire at the nearest enemy it can aim at. In every step the
 * battery is created or refreshed, passed over while it reloads or has nothing due, then given a
 * target and served: it reloads, waits, or fires. All memory between steps lies in the battery
 * record, and each round leaves through the common launch function. Random draws come from the
 * battle's own generator, so their order is part of the result.
 */
import type { Actor, BattleState, Lab, LabBattery, Point } from '../../records/battleTypes';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { emit } from '../events/eventLog';
import { random } from '../state/battleRandom';
import { RESEARCH_SECONDS } from '../state/battleTables';
import { livingActors } from '../state/forces';
import { isPerson } from './combatTargets';
import { launch } from './launchProjectile';

const GUN = WEAPONS.lab_cannon;
/** A finished laboratory sees and shoots further. */
const UPGRADED_RANGE = 1.3;

/** A new laboratory's gun fires single rounds from a magazine. */
const BASIC = { interval: 0.4, magazine: 25, reload: 3 };
/** A finished one's fires bursts, several rounds a step. */
const UPGRADED = { interval: 0.01, burst: 2.5, reload: 5, longestStep: 0.05 };

/** Laboratories that are researching defend themselves, whether or not anybody sees the enemy. */
export function fireLabBatteries(s: BattleState): void {
  // Gathered at most once a step, and only if some gun has work; the laboratories share the list.
  let actors: Actor[] | null = null;
  for (const lab of s.research) {
    if (lab.status !== 'researching' || lab.health <= 0) continue;
    const battery = batteryOf(s, lab);
    // Set anew in every step, so the gun changes its way of firing as soon as the research is
    // complete.
    battery.labUpgraded = lab.research >= RESEARCH_SECONDS;
    battery.z = heightAt(lab.x, lab.y) + 2;
    if (s.elapsed < battery.reloadUntil || !hasWork(s, battery)) continue;
    actors ??= livingActors(s);
    serveGun(s, battery, targetOf(lab, battery, actors));
  }
}

function batteryOf(s: BattleState, lab: Lab): LabBattery {
  lab.batteries ??= [];
  // The right side is evaluated only while the slot is empty, so a hit slot is drawn here just
  // once for each battery.
  lab.batteries[0] ??= {
    id: `battery_${lab.id}_0`,
    type: 'lab_battery',
    role: 'autocannon',
    team: lab.team,
    era: '1970',
    x: lab.x + (lab.team === 0 ? 23 : -23),
    y: lab.y,
    damageMultiplier: 1,
    nextShot: s.elapsed,
    magazineShots: 0,
    reloadUntil: 0,
    personnelRound: 0,
    personnelHitSlot: drawHitSlot(s),
    labUpgraded: false,
  };
  return lab.batteries[0];
}

/** Of so many rounds at soldiers exactly one hits; which, is drawn anew for each cycle. */
function drawHitSlot(s: BattleState): number {
  return Math.floor(random(s) * GUN.personnelShotCycle);
}

function hasWork(s: BattleState, battery: LabBattery): boolean {
  // An ended burst or empty magazine counts as work even before the next shot is due. After round
  // 25 that shot lies 0.4 s ahead, yet the reload starts in the next step.
  return s.elapsed >= battery.nextShot || burstIsOver(s, battery) || magazineIsEmpty(battery);
}

function burstIsOver(s: BattleState, { labUpgraded, burstUntil }: LabBattery): boolean {
  // The loose comparison covers both a new battery, which has no such field, and a reloaded one,
  // where it is null.
  return labUpgraded && burstUntil != null && s.elapsed >= burstUntil;
}

function magazineIsEmpty({ labUpgraded, magazineShots }: LabBattery): boolean {
  return !labUpgraded && magazineShots >= BASIC.magazine;
}

/** The nearest enemy, of several the last in the list; soldiers at the walls are below the gun's aim. */
function targetOf(lab: Lab, battery: LabBattery, actors: readonly Actor[]): Actor | null {
  const range = GUN.attackRange * (battery.labUpgraded ? UPGRADED_RANGE : 1);
  let nearest: Actor | null = null;
  let least = range * range;
  for (const a of actors) {
    if (a.team === lab.team) continue;
    const dx = a.x - lab.x;
    const dy = a.y - lab.y;
    const distance = dx * dx + dy * dy;
    // The limit shrinks only for an enemy that passes every test, so a soldier at the walls
    // doesn't hide a valid target behind him.
    if (distance > least || a.airborne || a.type === 'aircraft' || isInBlindSpot(lab, a)) continue;
    least = distance;
    nearest = a;
  }
  return nearest;
}

/**
 * Asked twice, from the laboratory's centre when choosing and from the mount 23 to its side before
 * firing. A soldier may pass the first and fail the second; the gun then turns to him but holds
 * its fire.
 */
function isInBlindSpot(gun: Point, a: Actor): boolean {
  if (a.flying || !isPerson(a)) return false;
  const dx = a.x - gun.x;
  const dy = a.y - gun.y;
  return dx * dx + dy * dy <= GUN.personnelBlindRange ** 2;
}

function serveGun(s: BattleState, battery: LabBattery, target: Actor | null): void {
  const now = s.elapsed;
  const burstEnd = battery.burstUntil ?? now;
  // Rounds that fell due before the end of the burst are still fired if there is a target. The
  // reload counts from that end, not from now: a burst ending at 2.5 is followed by one no earlier
  // than 7.5, whatever the step.
  if (burstIsOver(s, battery) && (!target || battery.nextShot >= burstEnd)) {
    reload(s, battery, burstEnd + UPGRADED.reload);
    return;
  }
  if (magazineIsEmpty(battery)) {
    reload(s, battery, now + BASIC.reload);
    return;
  }
  if (!target || now < battery.nextShot) return;
  // A change of target costs up to 0.8 s. The id stays when nobody is in reach, so the same enemy
  // coming back costs no new delay.
  if (target.id !== battery.targetId) {
    battery.targetId = target.id;
    battery.acquireAt = now + 0.8 * random(s);
  }
  if (now < (battery.acquireAt ?? 0)) return;
  battery.aimHeading = Math.atan2(target.y - battery.y, target.x - battery.x);
  if (isInBlindSpot(battery, target)) return;
  if (battery.labUpgraded) fireBurst(s, battery, target);
  else fireMagazine(s, battery, target);
}

function reload(s: BattleState, battery: LabBattery, until: number): void {
  battery.reloadUntil = until;
  // Cleared so that the next burst sets its own end; otherwise the old one would count as over at
  // once.
  battery.burstUntil = null;
  battery.magazineShots = 0;
  emit(s, 'lab_reload', { position: { x: battery.x, y: battery.y } });
}

function fireMagazine(s: BattleState, battery: LabBattery, target: Actor): void {
  // Idle time is not made up: the due time is raised to now, so at most one round leaves in a
  // step.
  battery.nextShot = Math.max(battery.nextShot, s.elapsed);
  while (battery.nextShot <= s.elapsed && battery.magazineShots < BASIC.magazine) {
    fireRound(s, battery, target);
    battery.nextShot += BASIC.interval;
  }
}

/** Rounds fall due between two steps; only the time of the last step is made up. */
function fireBurst(s: BattleState, battery: LabBattery, target: Actor): void {
  const now = s.elapsed;
  // With 9.96 due and the clock at 10.00, about five rounds go out, each with its own start time.
  // After a long wait only the last 0.05 s count, and none of them may fall into the reload.
  battery.nextShot = Math.max(battery.nextShot, battery.reloadUntil, now - UPGRADED.longestStep);
  const burstEnd = battery.burstUntil ?? battery.nextShot + UPGRADED.burst;
  battery.burstUntil = burstEnd;
  while (battery.nextShot <= now && battery.nextShot < burstEnd) {
    fireRound(s, battery, target);
    battery.nextShot += UPGRADED.interval;
  }
  if (now >= burstEnd) reload(s, battery, burstEnd + UPGRADED.reload);
}

function fireRound(s: BattleState, battery: LabBattery, target: Actor): void {
  const person = isPerson(target);
  // Must be set before the launch, which reads it in place of a roll of its own. With slot 5, the
  // sixth round of the cycle hits.
  battery.forcedHit = person
    ? battery.personnelRound === battery.personnelHitSlot
    : random(s) < GUN.armorAccuracy;
  // A refused shot uses up neither the magazine nor the soldiers' cycle.
  if (!launch(s, battery, target, 'lab_cannon', battery.nextShot)) return;
  battery.magazineShots++;
  if (!person) return;
  battery.personnelRound++;
  if (battery.personnelRound < GUN.personnelShotCycle) return;
  battery.personnelRound = 0;
  battery.personnelHitSlot = drawHitSlot(s);
}
