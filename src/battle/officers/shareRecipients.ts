import type { BattleState, Formation, Officer } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { cleanOfficers } from '../../rules/loadout/cleanLoadout';
import { centroid } from '../state/forces';
import { addDetachment } from './detachments';
import { type Recipient, shareForces } from './forceShares';
import type { Muster } from './muster';

export interface Recipients {
  /** Officers first, then the commander, then the player: so they come first at equal distances. */
  list: Recipient[];
  /** The player's own formation, unless he gives everything away. */
  player: Formation | null;
  officers: number;
  /** How many anchors the officers get. */
  assigned: number;
}

/** Decides who gets how much, and sees that everybody who gets something has a formation for it. */
export function chooseRecipients(
  s: BattleState,
  muster: Muster,
  anchors: number,
  handover: boolean,
  hosted: boolean,
): Recipients {
  const { occupied, source } = muster;
  const officers = cleanOfficers(profileFor(s, muster.owner)?.officers);
  const led = occupied.filter((f) => f.officerId);
  const firstHandover = handover && led.length === 0;
  const hasPlayer = !hosted && !source && led.length < occupied.length;
  const commander = led.find((f) => f.officerId === COMMANDER);
  const hasCommander = hosted || commander !== undefined || (handover && !firstHandover);
  const eligible = eligibleOfficers(officers, led, {
    hosted,
    firstHandover,
    onlyLeading: !hasPlayer && !source,
  });
  const shares = shareForces(anchors, hasPlayer, hasCommander, eligible.length);

  const recipientOf = (f: Formation, share: number) => ({ f, share, center: centroid(s, f) });
  const list: Recipient[] = [];
  if (commander || shares.commander > 0) {
    list.push(recipientOf(commander ?? addDetachment(s, muster, officers[5]), shares.commander));
  }
  const player = hasPlayer ? playerFormation(s, muster) : null;
  if (player) list.push(recipientOf(player, shares.player));
  if (hosted || player) numberPlayerFormations(muster, player);
  const leaders = shares.officers.map((share, i) => {
    const officer = eligible[i];
    return recipientOf(formationOf(muster, officer.id) ?? addDetachment(s, muster, officer), share);
  });
  const assigned = anchors - shares.player - shares.commander;
  return { list: [...leaders, ...list], player, officers: leaders.length, assigned };
}

/** The first officer of a player is his best one; later all of them lead. */
function eligibleOfficers(
  officers: readonly Officer[],
  led: readonly Formation[],
  { hosted, firstHandover, onlyLeading }: { hosted: boolean; firstHandover: boolean; onlyLeading: boolean },
): Officer[] {
  const deputies = officers.slice(0, 5);
  if (hosted) return deputies;
  if (firstHandover) return [bestOfficer(deputies)];
  const leading = deputies.filter(({ id }) => led.some((f) => f.officerId === id));
  return onlyLeading && leading.length > 0 ? leading : deputies;
}

/** The highest level, then the lowest number. */
export function bestOfficer(officers: readonly Officer[]): Officer {
  return officers.reduce((best, officer) => (officer.level > best.level ? officer : best));
}

function formationOf({ occupied, formations }: Muster, officerId: number): Formation | undefined {
  const leads = (f: Formation) => f.officerId === officerId;
  return occupied.find(leads) ?? formations.find((f) => leads(f) && !f.merged && !f.incoming);
}

function isPlayers(f: Formation): boolean {
  return !f.officerId && !f.incoming && !f.merged;
}

function playerFormation(s: BattleState, muster: Muster): Formation {
  const own = muster.formations.filter(isPlayers);
  return (
    own.find((f) => f.number === 1) ??
    own.find((f) => muster.occupied.includes(f)) ??
    addDetachment(s, muster, null)
  );
}

/** The player's one formation is the main one; his others are no longer his to command by number. */
function numberPlayerFormations({ formations }: Muster, player: Formation | null): void {
  for (const f of formations) {
    if (!isPlayers(f)) continue;
    f.number = null;
    f.main = false;
  }
  if (!player) return;
  player.number = 1;
  player.main = true;
  player.orphan = false;
}
