/*
 * Carries out what a seat commands of its rockets, artillery and reconnaissance. Each handler
 * checks the command first and throws at a malformed one, while an order that merely comes too
 * late or finds nothing ready gets a refusal. Artillery missions live in `ownFire`, and the
 * player's guns point at that same object, which is how a later cease-fire reaches them.
 */
import { FIRE_ZONES } from '../../battle/orders/markFireZones';
import { pointOf } from '../../battle/players/checkOrder';
import type { Area, Point, RosterMember } from '../../records/battleTypes';
import { LATE, Refusal, wasHis } from './commandAnswers';
import { rechargeTeams } from './reconShares';
import { livingOf, ownerOf } from './seatOwnership';
import type { FireMissions, SeatCommand, Session } from './session';

export function fireRocket(session: Session, { player }: RosterMember, command: SeatCommand): unknown {
  const { model, s, owners } = session;
  const id = String(command.id);
  const launcher = s.actorIndex.get(id);
  const isHis = launcher !== undefined && ownerOf(session, launcher) === player;
  // Has to come before the throw: a launcher that is no longer his in the battle, but that the
  // session still knows as his, is a late order and no fault.
  if (!isHis && (owners.get(id) === player || wasHis(session, player, id))) return LATE;
  const point = pointOf(command);
  if (!isHis || launcher.type !== 'rocket' || !point) throw new Error('Invalid rocket command');
  model.requestRocketFire(s, launcher, { ...point, radius: model.ROCKET_RADIUS });
  return undefined;
}

export function fireArtillery(session: Session, { player }: RosterMember, { points }: SeatCommand): unknown {
  // All or nothing: a wrong number of points, or a single bad one, rejects the whole command and
  // leaves the earlier missions in place.
  const zones = Array.isArray(points) && points.length === FIRE_ZONES ? zonesOf(session, points) : null;
  if (!zones) throw new Error('Invalid artillery zones');
  const missions: FireMissions = {
    '1970': { enabled: true, zones: zones.slice(0, FIRE_ZONES / 2) },
    '2030': { enabled: true, zones: zones.slice(FIRE_ZONES / 2) },
  };
  session.ownFire.set(player, missions);
  // The guns share one object with `ownFire` instead of holding copies. Were it copied here,
  // `stopFire` would switch off missions that no gun looks at.
  for (const a of livingOf(session, player)) if (a.type === 'artillery') a.networkFire = missions;
  return undefined;
}

export function stopFire(
  session: Session,
  { player }: RosterMember,
  { command, option }: SeatCommand,
): unknown {
  if (command === 'fire' && option === '火炮停火') {
    // Without any missions there is nothing to switch off, and the command still succeeds. The
    // zones stay; new artillery orders bring new, enabled missions.
    for (const mission of Object.values(session.ownFire.get(player) ?? {})) mission.enabled = false;
  } else if (command === 'fire' && option === '火箭炮停火') {
    for (const a of livingOf(session, player)) session.model.stopRocketFire(a);
  } else {
    throw new Error('Unsupported battle command');
  }
  return undefined;
}

export function callRecon(session: Session, { player, team }: RosterMember, command: SeatCommand): unknown {
  const { model, s, ownRecon, teamRecon } = session;
  const point = pointOf(command);
  if (!point) throw new Error('Invalid reconnaissance point');
  rechargeTeams(session);
  const share = ownRecon.get(player);
  // Only the pool's clock counts.
  const spent = share && { ...share, rechargeAt: null };
  // The drop is tried with a copy, so a failed one costs the player's share nothing. A player
  // without a share gets the same refusal.
  if (!spent || !model.callAirDrop(s, point, team, spent, player)) {
    return new Refusal('recon_recharging', '侦察正在补充，请等待就绪');
  }
  const pool = teamRecon[team];
  share.charges = spent.charges;
  pool.charges--;
  // Only a pool whose clock stands still starts it. With 60 seconds to recharge, a call at 100
  // sets 160, and another at 130 leaves it at 160.
  pool.rechargeAt ??= s.elapsed + pool.rechargeSeconds;
  rechargeTeams(session);
  return true;
}

function zonesOf({ model }: Session, points: readonly unknown[]): Area[] | null {
  const valid = points.map(pointOf).filter((point): point is Point => point !== null);
  return valid.length === points.length
    ? valid.map((point) => ({ ...point, radius: model.ARTILLERY_RADIUS }))
    : null;
}
