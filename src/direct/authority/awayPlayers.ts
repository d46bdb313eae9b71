import { standStill } from '../../battle/stations/standStill';
import type { Formation, RosterMember, Team } from '../../records/battleTypes';
import { ERAS } from '../../rules/eras';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { giveFormation, ownFormations, regroupPlayer } from './seatOwnership';
import { formationsOf, type Session } from './session';

/** Once a second: whoever has been gone for some time is led by his officers. */
export function entrustAway({ s, model, roster, context }: Session): void {
  for (const { player, team } of roster) {
    const profile = profileFor(s, player);
    if (profile?.hosted || !context.isAway?.(player)) continue;
    model.applyPersonal(s, team, player, { ...profile, hosted: true });
  }
}

/** He is back. */
export function takeCommand(session: Session, member: RosterMember): void {
  const { s, model } = session;
  const { player, team } = member;
  const profile = profileFor(s, player);
  if (!profile?.hosted) return;
  model.applyPersonal(s, team, player, { ...profile, hosted: false });
  giveBack(session, member);
}

/** He commands everything that is his, in as many regiments as he wants: officers have shared it out. */
export function giveBack(session: Session, member: RosterMember): void {
  const { player, team } = member;
  const own = formationsOf(session, team).filter((f) => f.networkOwner === player);
  relieveOfficers(session, team, own);
  for (const f of own) giveFormation(session, f, player);
  for (const era of ERAS) regroupPlayer(session, player, era);
  stopMarches(session, member);
}

/** Officers lead for the player who has called them, and for nobody else. */
export function relieveOfficers({ s, model }: Session, team: Team, formations: readonly Formation[]): void {
  const view = model.network.commandView(s, team);
  for (const f of formations) {
    if (f.officerId) model.assignOfficer(view, f.id, true);
    f.officerAI = false;
  }
  model.network.sync(s, view);
}

/** Nobody leaves his place before there is an order: the new regiments were on their way to where officers had been. */
export function stopMarches(session: Session, { player, team }: RosterMember): void {
  const { s, model } = session;
  const view = model.network.commandView(s, team);
  for (const f of ownFormations(session, player)) {
    if (!f.incoming) standStill(view, f);
  }
  model.network.sync(s, view);
}
