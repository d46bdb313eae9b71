import type { AirshowState, BattleState, Era, FactionId, Team } from '../../records/battleTypes';

/** Battle time of the opening flyovers. */
const OPENING = 12;

/** Seconds between the two waves of a flyover. */
const WAVE_INTERVAL = 2.5;

/** A battle begins with a flyover of each side; those of a later era are called by its first wave. */
export function updateFlyovers(s: BattleState): void {
  if (s.phase !== 'running' || s.elapsed < OPENING) return;
  scheduleFlyover(s, '1970', OPENING);
  if (s.matchEnabled) scheduleFlyover(s, '1970', OPENING, 1);
}

/** Each side has one flyover in each era: asking again changes nothing. */
export function scheduleFlyover(s: BattleState, era: Era, at: number, team: Team = 0): void {
  s.airshow ??= { opening: false, modern: false, waves: [] };
  const flag = flagOf(era, team);
  if (s.airshow[flag]) return;
  s.airshow[flag] = true;
  const faction = (team === 1 ? s.enemyFaction : s.faction) ?? 'china';
  for (const wave of [0, 1]) {
    s.airshow.waves.push({
      id: `${team}-${era}-${wave}`,
      team,
      era,
      start: at + WAVE_INTERVAL * wave,
      latitude: latitude(faction, era, wave),
      faction,
      direction: team === 1 ? -1 : 1,
    });
  }
}

function flagOf(era: Era, team: Team): Exclude<keyof AirshowState, 'waves'> {
  if (era === '1970') return team === 1 ? 'openingEnemy' : 'opening';
  return team === 1 ? 'modernEnemy' : 'modern';
}

/** Where a wave enters, from 0.32 to 0.68 of the battlefield's height: every faction has its own lanes. */
function latitude(faction: FactionId, era: Era, wave: number): number {
  let seed = 17;
  for (let i = 0; i < faction.length; i++) seed = Math.imul(seed, 31) + faction.charCodeAt(i);
  const n = Math.sin(seed + 71 * wave + (era === '2030' ? 149 : 0)) * 43758.5453;
  return 0.32 + 0.36 * (n - Math.floor(n));
}
