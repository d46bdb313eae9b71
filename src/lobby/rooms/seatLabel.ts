import { ROOM_FACTIONS } from '../../direct/roomSettings';
import { flagImage } from '../../page/factionFlag';
import { careerRanks } from '../../profile/career/careerTables';
import type { Member } from '../lobbyTypes';
import { type Markup, markup, nameMarkup } from '../markup';

/** What stands below a seat. */
export function seatLabel(member: Member | null): string {
  return member ? member.name + rankText(member) : '空位';
}

/** The same, with the name kept apart from what follows it: that is left out where there is no room for it. */
export function seatLabelMarkup(member: Member | null): Markup {
  return member ? markup`${nameMarkup(member.name)}<span>${rankText(member)}</span>` : markup`空位`;
}

/** The picture of a player's faction, or his own in its place. */
export function seatPicture({ faction, factionIcon }: Member): Markup {
  const known = ROOM_FACTIONS.find(({ id }) => id === faction);
  const address = (known && factionIcon) || flagImage(faction);
  const name = known && factionIcon ? '个人阵营' : (known?.name ?? '随机');
  return markup`<img src="${address}" alt="${name}" draggable="false">`;
}

export function factionName({ faction }: Member): string {
  return ROOM_FACTIONS.find(({ id }) => id === faction)?.name ?? '随机';
}

function rankText({ rank }: Member): string {
  const name = rank === null ? undefined : careerRanks[rank]?.[0];
  return name ? ` · ${name}` : '';
}
