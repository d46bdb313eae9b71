import { followTactic } from '../../ai/strategy/contactTactics';
import type { Actor, Area, BattleState, Contact, Formation, Point } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { nearest } from '../../rules/battlefield/pathGrid';
import { isShort, isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { noise } from '../../rules/formations/stableNoise';
import { knownTo } from '../fire/combatTargets';
import { fireFormation } from '../fire/unitFire';
import { routeTo } from '../motion/routeRequests';
import { distributeHosted } from '../officers/delegation';
import { updateOfficer } from '../officers/planOfficer';
import { personalTacticalApi } from '../serviceTables';
import { centroid, formationMembers } from '../state/forces';
import { callTheRoll } from '../state/rollCall';
import { assignFormation } from '../stations/formationStations';
import { jointTactics } from '../stations/jointDefenseTactics';
import { followContact, resumeOrder, windDown } from './contactCycle';
import { evadeSight } from './evadeSight';
import { callStragglers, settleFormation } from './marchArrival';

/** Enemies and strongpoints count as contact from this distance to the middle of a formation. */
const CONTACT_REACH = 175;
const ENEMY_RADIUS = 50;
/** Seconds between two volleys of a formation that rushes past its enemies. */
const PASSING_FIRE = 7;

/** Once a second: every formation looks at its enemies and at how far it has come. */
export function tactics(s: BattleState): void {
  if (s.personalProfiles) distributeHosted(s);
  const side = s.commandTeam ?? 0;
  const enemies = s.enemies.filter((enemy) => enemy.alive && knownTo(enemy, side));
  callTheRoll(s.units, () => {
    for (const f of [...s.formations]) {
      if (!f.incoming && !f.mergeInto && f.goal) reviewFormation(s, f, enemies);
    }
  });
}

function reviewFormation(s: BattleState, f: Formation, enemies: readonly Actor[]): void {
  updateOfficer(s, f);
  if (f.jointSector) {
    jointTactics(s, f);
    return;
  }
  const center = centroid(s, f);
  if (evadeSight(s, f, center, enemies)) return;
  const contact = findContact(s, center, enemies);
  settleFormation(s, f, center);
  if (f.personalControl) callStragglers(s, f);
  // The destination of a march that a player ordered is his: contact never turns it into a defence.
  const ordered = f.explicit && !f.hold;
  if (followsPersonalTactics(s, f, contact)) return;
  if (f.task === 'rush') rushPast(s, f, contact);
  if (!ordered) {
    if (contact && f.task !== 'rush') followContact(s, f, center, contact);
    else if (!contact && !resumeOrder(s, f)) windDown(s, f);
  }
  if (f.hold && f.task === 'defend' && f.shape === '运动') shuffleDefenders(s, f);
}

/** The first strongpoint, else the first enemy, that the formation has run into. */
function findContact(s: BattleState, center: Point, enemies: readonly Actor[]): Area | null {
  for (const contact of strongpoints(s)) {
    if (isWithin(contact, center, contact.radius + CONTACT_REACH)) return contact;
  }
  for (const enemy of enemies) {
    if (isShort(enemy.x - center.x, enemy.y - center.y, ENEMY_RADIUS + CONTACT_REACH))
      return { x: enemy.x, y: enemy.y, radius: ENEMY_RADIUS };
  }
  return null;
}

/** The enemy's fixed positions that are known. They are the right side's own: only the left one runs into them. */
function strongpoints(s: BattleState): Contact[] {
  return s.commandTeam === 1 ? [] : s.contacts.filter((contact) => contact.active && contact.known);
}

function followsPersonalTactics(s: BattleState, f: Formation, contact: Area | null): boolean {
  if (f.openingOrder || (!s.personalProfiles && !f.officerTactics)) return false;
  return followTactic(s, f, contact, personalTacticalApi);
}

/** A rush goes round the strongpoints that are known by now, and fires a volley in passing. */
function rushPast(s: BattleState, f: Formation, contact: Area | null): void {
  const signature = strongpoints(s)
    .map((strongpoint) => strongpoint.id)
    .join(',');
  if (signature !== (f.avoidSignature ?? '')) {
    f.avoidSignature = signature;
    assignFormation(s, f);
  }
  if (contact && s.elapsed - (f.lastPassiveShot ?? -99) > PASSING_FIRE) {
    fireFormation(s, f);
    f.lastPassiveShot = s.elapsed;
  }
}

/** Defenders in motion trade places within their area, each in its own time. */
function shuffleDefenders(s: BattleState, f: Formation): void {
  const now = s.elapsed;
  for (const u of formationMembers(s, f)) {
    if (u.reaction || u.demolition || u.armorAssault || u.bombRun || u.patrolJob) continue;
    if (!due(now, u.nextDefenseMove)) continue;
    u.nextDefenseMove = now + 5 + noise(u.id, Math.floor(now)) * 5;
    const { x, y } = u.formationStation ?? u.goal;
    const angle = noise(u.id, Math.floor(now / 5)) * 2 * Math.PI;
    routeTo(s, u, nearest({ x: x + Math.cos(angle) * 25, y: y + Math.sin(angle) * 25 }, movementProfile(u)));
    u.defenseHeading = f.defenseFacing ?? undefined;
  }
}
