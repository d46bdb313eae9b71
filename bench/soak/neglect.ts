import { commandView } from '../../src/battle/state/commandView';
import { centroid, livingMembers } from '../../src/battle/state/forces';
import type { Actor, BattleState, FireMission, Formation } from '../../src/records/battleTypes';
import { profileFor } from '../../src/rules/loadout/actorPersonalisation';

/** Seconds in which a gun fires several times, and a group gets on in any crowd. */
const PATIENCE = 60;
/** The battle itself looks at its formations every second. */
const MOMENT = 3;
/** A group that hasn't left a square of this size is where it was. */
const SQUARE = 100;

/** Something wrong, which becomes a fault once it has been so for some seconds. */
type Complaint = [wrong: string, patience: number];

/** Looks for those whom the battle has forgotten: nothing is thrown then, and nobody stands on his way. */
export class NeglectWatch {
  private since = new Map<string, number>();

  /** Called once a second. */
  look(s: BattleState): string[] {
    const since = new Map<string, number>();
    const faults: string[] = [];
    for (const [wrong, patience] of s.finale ? [] : complaints(s)) {
      const first = this.since.get(wrong) ?? s.elapsed;
      const isFault = s.elapsed - first >= patience;
      if (isFault) faults.push(`${wrong}, since ${Math.round(first)} s`);
      // Each fault is told once.
      since.set(wrong, isFault ? Number.POSITIVE_INFINITY : first);
    }
    this.since = since;
    return faults;
  }
}

function complaints(s: BattleState): Complaint[] {
  const found = [...s.supportUnits, ...s.enemies].flatMap((gun) => ofGun(s, gun));
  // People command the left side, and the right one when the computer doesn't.
  for (const side of s.aiEnabled ? [s] : [s, commandView(s, 1)]) {
    for (const f of side.formations) found.push(...ofRegiment(side, f));
  }
  return found;
}

function ofGun(s: BattleState, gun: Actor): Complaint[] {
  const { id, type, shotsFired } = gun;
  if (!gun.alive || gun.reaction) return [];
  if (type === 'rocket' && gun.pendingFireArea)
    return [[`${id} doesn't fire where it was told to`, PATIENCE]];
  if (type !== 'artillery' || gun.supportStage !== 'ready' || gun.defenseTargetId) return [];
  const isCalled = missionsOf(s, gun).some(({ enabled, zones }) => enabled && zones.length > 0);
  return isCalled ? [[`${id} fires at no marked zone after ${shotsFired} shots`, PATIENCE]] : [];
}

function missionsOf(s: BattleState, { team, networkFire }: Actor): FireMission[] {
  return networkFire || team === 0 ? Object.values(networkFire ?? s.fires) : [s.enemyFireMission];
}

function ofRegiment(side: BattleState, f: Formation): Complaint[] {
  if (f.officerId || !isRegiment(side, f)) return [];
  const others = side.formations.filter((g) => {
    return (
      g !== f && g.era === f.era && g.networkOwner === f.networkOwner && !g.incoming && isRegiment(side, g)
    );
  });
  if (f.incoming) {
    const awaited = isAway(side, f) || others.some((g) => !g.officerId);
    return awaited ? [[`${f.id} joins nobody and stands about ${squareOf(side, f)}`, PATIENCE]] : [];
  }
  if (!f.number) return [[`${f.id} has vehicles and no number`, MOMENT]];
  const twin = others.find((g) => g.number === f.number);
  return twin ? [[`${f.id} and ${twin.id} both have the number ${f.number}`, MOMENT]] : [];
}

function isRegiment(side: BattleState, f: Formation): boolean {
  return livingMembers(side, f).some((u) => u.type === 'vehicle');
}

/** His officers lead everything then. */
function isAway(side: BattleState, { networkOwner }: Formation): boolean {
  return profileFor(side, networkOwner)?.hosted === true;
}

function squareOf(side: BattleState, f: Formation): string {
  const place = centroid(side, f);
  return [place.x, place.y].map((value) => Math.round(value / SQUARE) * SQUARE).join(',');
}
