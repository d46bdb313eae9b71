import type { Actor, Formation, Point } from '../../records/battleTypes';
import { isReconnaissance } from '../../rules/combat/reconnaissance';
import { squaredDistance } from '../../rules/distances';

/** How many anchors everybody gets; the officers in their order. */
export interface ForceShares {
  player: number;
  commander: number;
  officers: number[];
}

/** A formation that is to receive a share. */
export interface Recipient {
  f: Formation;
  share: number;
  /** Where it stood before anything was shared out. */
  center: Point;
}

/** The units that are counted out; all others go with them. Without armour they are soldiers. */
export function chooseAnchors(pool: readonly Actor[]): readonly Actor[] {
  const fighters = pool.filter((u) => !isReconnaissance(u));
  const armor = fighters.filter((u) => u.type === 'vehicle');
  if (armor.length > 0) return armor;
  return fighters.length > 0 ? fighters : pool;
}

/** A third for the player, a third for the commander, and the rest for at most `officers` officers. */
export function shareForces(
  anchors: number,
  hasPlayer: boolean,
  hasCommander: boolean,
  officers: number,
): ForceShares {
  const third = Math.ceil(anchors / 3);
  const player = hasPlayer ? third : 0;
  const commander = hasCommander ? Math.min(third, anchors - player) : 0;
  const available = anchors - player - commander;
  const count = Math.min(officers, available);
  const shares = Array.from({ length: count }, (_, i) => {
    return Math.floor(available / count) + (i < available % count ? 1 : 0);
  });
  return { player, commander, officers: shares };
}

/** Anchors stay in their formation while it has a place for them; the others go to the nearest that has. */
export function allocateAnchors(
  anchors: readonly Actor[],
  recipients: readonly Recipient[],
): Map<string, Formation> {
  const allocation = new Map<string, Formation>();
  const places = new Map(recipients.map((recipient) => [recipient, recipient.share]));
  const take = (u: Actor, recipient: Recipient) => {
    allocation.set(u.id, recipient.f);
    places.set(recipient, (places.get(recipient) ?? 0) - 1);
  };
  const isOpen = (recipient: Recipient) => (places.get(recipient) ?? 0) > 0;
  for (const u of anchors) {
    const own = recipients.find(({ f }) => f.id === u.formationId);
    if (own && isOpen(own)) take(u, own);
  }
  for (const u of anchors) {
    if (allocation.has(u.id)) continue;
    const nearest = nearestOf(recipients.filter(isOpen), ({ center }) => squaredDistance(center, u));
    if (nearest) take(u, nearest);
  }
  return allocation;
}

/** The first of the nearest ones. */
export function nearestOf<T>(choices: readonly T[], distance: (choice: T) => number): T | undefined {
  let nearest: T | undefined;
  let shortest = Number.POSITIVE_INFINITY;
  for (const choice of choices) {
    const away = distance(choice);
    if (away >= shortest) continue;
    nearest = choice;
    shortest = away;
  }
  return nearest;
}
