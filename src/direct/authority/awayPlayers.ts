import { cancelTactic } from '../../ai/strategy/contactTactics';
import { standStill } from '../../battle/stations/standStill';
import type { Era, Formation, RosterMember } from '../../records/battleTypes';
import { profileFor } from '../../rules/loadout/actorPersonalisation';
import { giveFormation, ownRegiments, regroupPlayer } from './seatOwnership';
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

/** He commands everything that is his: officers have shared it out. */
export function giveBack(session: Session, member: RosterMember): void {
  const own = formationsOf(session, member.team).filter((f) => f.networkOwner === member.player);
  takeOver(session, member, own);
}

/** The player commands what others have led, in as many regiments as he wants. */
export function takeOver(session: Session, member: RosterMember, formations: readonly Formation[]): void {
  const { s, model } = session;
  const { player, team } = member;
  const view = model.network.commandView(s, team);
  for (const f of formations) {
    if (f.officerId) model.assignOfficer(view, f.id, true);
    f.officerAI = false;
    cancelTactic(f);
    giveFormation(session, f, player);
  }
  model.network.sync(s, view);
  for (const era of new Set(formations.map((f) => f.era))) {
    regroupPlayer(session, player, era);
    stopMarches(session, member, era);
  }
}

/** Nobody leaves his place before there is an order: the new regiments were on their way to where others had been. */
function stopMarches(session: Session, { player, team }: RosterMember, era: Era): void {
  const { s, model } = session;
  const view = model.network.commandView(s, team);
  for (const f of ownRegiments(session, player)) if (f.era === era) standStill(view, f);
  model.network.sync(s, view);
}
