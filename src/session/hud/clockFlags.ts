/*
 * Builds a list of members for either side, compares it with what was drawn last, and replaces the
 * images beside the clock only when something differs. The last drawn key and icons are module
 * state, shared by all calls, so an unchanged battle costs a comparison but no new images.
 */
import { techReadiness } from '../../battle/research/supplyEra';
import { flagImage } from '../../page/factionFlag';
import { element } from '../../page/pageElements';
import { type RosterEntry, teams } from '../../page/presentation/viewerTeams';
import { setPageVariable } from '../../page/writeChanges';
import type { BattleState, FactionId, Team } from '../../records/battleTypes';
import { cleanIcon } from '../../rules/loadout/cleanLoadout';
import { worldTeam } from '../../rules/worldTeam';

/** A player beside the clock as he is shown. */
interface ClockMember {
  player?: string;
  name: string;
  flag: string;
  faction: string;
  joinedLate: boolean;
  /** As it came: of other players nobody has checked it yet. */
  icon: unknown;
}

/** What the rows were last drawn from. */
let drawnKey = '';
/**
 * Icons are compared by identity and kept out of the JSON key, as their type is unknown and their
 * content unchecked.
 */
let drawnIcons: unknown[] = [];

/** Shows on either side of the battle clock who fights there. */
export function drawClockFlags(state: BattleState, own: FactionId | null, enemy: FactionId | null): void {
  const sides = teams(state, own, enemy).map((side, index) => clockSide(state, side, index as Team));
  const viewer = worldTeam(state);
  const key = viewer + JSON.stringify(sides, (name, value) => (name === 'icon' ? undefined : value));
  const icons = sides.flatMap((side) => side.map(({ icon }) => icon));
  // Equal keys imply equally many members on each side, so comparing by index covers every icon.
  if (key === drawnKey && icons.every((icon, i) => icon === drawnIcons[i])) return;
  drawnKey = key;
  drawnIcons = icons;
  // The 1 keeps the variable from dropping to 0 when both sides are empty.
  const largest = Math.max(1, ...sides.map((side) => side.length));
  setPageVariable('--clock-team-size', String(largest));
  const rows = element('battleClock').querySelectorAll('.clock-factions');
  // Rows must stand in side order: row i gets the members of sides[i].
  for (const [i, row] of rows.entries()) {
    row.classList.toggle('own-side', i === viewer);
    row.replaceChildren(...sides[i].flatMap(memberImages));
  }
}

function clockSide(state: BattleState, side: readonly RosterEntry[], index: Team): ClockMember[] {
  // The XOR turns a side's index into the side as the viewer sees it: for viewer 1, index 1
  // becomes 0 (his own) and index 0 becomes 1.
  const modern = techReadiness(state, (index ^ worldTeam(state)) as Team).ready;
  return side.map(({ player, name, faction, displayFaction, joinedLate }) => {
    const supplied = flagId(faction, modern);
    return {
      player,
      name: name ?? supplied,
      flag: displayFaction ? flagId(displayFaction, modern) : supplied,
      faction: supplied,
      joinedLate: joinedLate === true,
      icon: personalIcon(state, player, index),
    };
  });
}

/** The Soviet side of the 2030 era flies another flag. */
export function flagId(faction: FactionId | null, modern: boolean): string {
  return faction === 'soviet' && modern ? 'russia' : (faction ?? '');
}

/**
 * When personalFactions exists it decides alone, and a player missing from it gets null without a
 * look at the profiles. Otherwise a member without a player id is looked up as '$local' on side 0
 * and '$enemy' on side 1. Object.hasOwn keeps inherited names such as 'constructor' from counting
 * as entries.
 */
function personalIcon(state: BattleState, player: string | undefined, index: Team): unknown {
  const { personalFactions: icons, personalProfiles: profiles } = state;
  if (icons) return player !== undefined && Object.hasOwn(icons, player) ? icons[player] : null;
  const key = player ?? (index === 0 ? '$local' : '$enemy');
  return profiles && Object.hasOwn(profiles, key) ? profiles[key].factionIcon : null;
}

function memberImages({ name, flag, faction, joinedLate, icon }: ClockMember): HTMLImageElement[] {
  // An icon is a picture in itself; an address instead would tell its owner's server who looks at it.
  const images = [image(cleanIcon(icon) ?? flagImage(flag), name, name)];
  // Without a displayFaction both flags are the same, so a late joiner gets a second image only if
  // he is shown under another flag than the one that supplies him.
  if (joinedLate && flag !== faction) {
    const supplied = image(flagImage(faction), faction, `${name} · 新军援阵营`);
    supplied.className = 'reinforcement-faction';
    images.push(supplied);
  }
  return images;
}

function image(source: string, alt: string, title: string): HTMLImageElement {
  const made = new Image();
  made.src = source;
  made.alt = alt;
  made.title = title;
  return made;
}
