/*
 * Builds the column of the result dialog for one side: flag, name, losses and, where the page can
 * know them, survivors and first contact. The figures come from the battle on display and its
 * result, and the wording of the losses from lossLine.
 */
import { displayName } from '../../battle/match/matchResult';
import { supplyEra } from '../../battle/research/supplyEra';
import { FACTIONS } from '../../battle/state/battleTables';
import { livingActors } from '../../battle/state/forces';
import { time } from '../../page/clockText';
import { flagImage } from '../../page/factionFlag';
import { newElement } from '../../page/newElement';
import { isServerBattle } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { Team } from '../../records/battleTypes';
import { flagId } from '../hud/clockFlags';
import { lossLine } from './resultTexts';

/** What one side has lost and kept; side 0 is the viewer's. */
export function resultTeamColumn(page: BattlePage, team: Team): HTMLElement {
  const { state } = page;
  const { result } = state;
  const column = newElement('section', { className: 'result-team' });
  // Without a result the caller still gets an element, an empty one.
  if (!result) return column;
  const faction = team === 0 ? state.faction : state.enemyFaction;
  const src = flagImage(flagId(faction, supplyEra(state, team) === '2030'));
  // Falls back from the label in the table to the bare id, then to an empty text.
  const alt = FACTIONS.find(({ id }) => id === faction)?.label ?? faction ?? '';
  const living = livingActors(state).filter((actor) => actor.team === team).length;
  // Only null means that no shot was exchanged; a contact at second 0 is shown as a time.
  const contact = result.firstCombatAt === null ? '无' : time(result.firstCombatAt);
  // Of a shared battle that somebody has left the page knows only what its player has seen.
  const knowsAll = result.reason !== 'departure' || !isServerBattle(state);
  // A column has three lines as a rule. After a departure from a shared battle the viewer's has
  // two and the other one.
  const lines = [`战损 ${lossLine(team === 0 ? result.ownLosses : result.enemyLosses)}`];
  if (knowsAll || team === 0) lines.push(`存活 ${living}`);
  if (knowsAll) lines.push(`首次交火 ${contact}`);
  column.append(
    newElement('img', { src, alt }),
    newElement('strong', {}, sideName(page, team)),
    ...lines.map((text) => newElement('span', {}, text)),
  );
  return column;
}

function sideName({ state }: BattlePage, team: Team): string {
  if (team === 0) return displayName(state.playerName);
  const { result, opponentName } = state;
  // An empty name counts as missing, so the search goes on from the result's opponent to the
  // battle's opponent name, the persona and last a fixed word.
  return displayName(result?.opponent?.name || opponentName || result?.persona || '内部人');
}
