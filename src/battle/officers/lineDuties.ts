/*
 * Matches officers with the lines that enemies press, writing the result into the lines and the
 * roster it is given. Threats are first attached to lines, then drawn lines get a guard, then
 * formations already in place are counted as defenders. After that each pressed line in turn keeps
 * its holders and calls in free officers for what is still lacking. The order matters: `taken`
 * grows along the way, and an officer in it isn't called by a later step.
 */
import type { BattleState, DefenseResponse, Formation } from '../../records/battleTypes';
import { centroid } from '../state/forces';
import {
  type Attacker,
  anchorLine,
  byDistance,
  type DefenseLine,
  distanceTo,
  isDefending,
  isPresent,
  nearestAttack,
  nearestOn,
  type Threat,
} from './defenseThreats';
import {
  assign,
  type Candidate,
  type DutyRoster,
  freeFor,
  masters,
  nearestFirst,
  relieves,
} from './dutyRoster';

/**
 * Holds drawn lines alone, quiet ones included; a line for which no officer was left has no entry.
 */
export type LineGuards = ReadonlyMap<DefenseLine, Candidate>;

/** Shares officers out among the lines, and answers who guards which drawn line. */
export function shareLines(
  s: BattleState,
  roster: DutyRoster,
  lines: readonly DefenseLine[],
  threats: readonly Threat[],
  allies: readonly Formation[],
): LineGuards {
  // Must come first: guards, pressed lines and duties all depend on the attackers being filled in
  // and sorted.
  pressLines(lines, threats);
  const guards = chooseGuards(roster, lines);
  const pressed = lines.filter((line) => line.attackers.length > 0);
  for (const ally of allies) if (isPresent(ally)) countDefender(s, roster, pressed, ally);
  for (const line of pressed) {
    holdLine(roster, line);
    const guard = guards.get(line);
    if (guard) {
      line.defenders.add(guard.f);
      // After sorting, the first attacker is the nearest, so the guard goes to meet that one.
      assign(roster, guard.f, lineDuty(line, line.attackers[0]));
    }
    reinforceLine(roster, line);
  }
  return guards;
}

/** A threat presses every drawn line in its reach, but only the nearest of the positions that are held. */
function pressLines(lines: readonly DefenseLine[], threats: readonly Threat[]): void {
  // Each choice is a list from which a threat picks one line. Drawn lines stand alone, so one
  // threat can press several; held positions share a list, so it presses one. The first line tells
  // the kind, since `defenseLines` never mixes them.
  const choices = lines[0]?.drawn ? lines.map((line) => [line]) : [lines];
  for (const threat of threats) {
    for (const choice of choices) {
      const attack = nearestAttack(threat, choice);
      attack?.place.attackers.push(attack.attacker);
    }
  }
  for (const line of lines) line.attackers.sort(byDistance);
}

/**
 * Gives each drawn line the nearest officer who masters strategy 2. Earlier lines choose first,
 * and nobody guards two.
 */
function chooseGuards(roster: DutyRoster, lines: readonly DefenseLine[]): LineGuards {
  const guards = new Map<DefenseLine, Candidate>();
  const free = new Set(roster.candidates.filter((candidate) => masters(candidate, 2)));
  for (const line of lines) {
    if (!line.drawn) continue;
    const [guard] = nearestFirst([...free], ({ center }) => distanceTo(line, center));
    if (!guard) break;
    guards.set(line, guard);
    free.delete(guard);
    // Reserved now, so that reinforcing an earlier line can't call him away. The guard of a quiet
    // line stays available for other duties.
    if (line.attackers.length > 0) roster.taken.add(guard.f);
  }
  return guards;
}

/** Counts a formation among the defenders of the pressed line on which it stands. */
function countDefender(
  s: BattleState,
  roster: DutyRoster,
  pressed: readonly DefenseLine[],
  ally: Formation,
): void {
  const line = nearestLine(pressed, centroid(s, ally));
  if (!line) return;
  // Without an officer, a formation counts if it holds an anchored position; one merely passing by
  // doesn't.
  if (!ally.officerId) {
    if (ally.hold && ally.defenseAnchor) line.defenders.add(ally);
    return;
  }
  // Officers defend a drawn line as its guard or when called in, not by standing near it.
  if (line.drawn) return;
  const running = ally.officerDefenseResponse;
  if (running?.kind === 'front' && running.lineId === line.id) {
    line.defenders.add(ally);
    // Whoever has come to help stays until the line is safe.
    assign(roster, ally, { kind: 'front', lineId: line.id, targetId: running.targetId, goal: { ...line.a } });
    return;
  }
  // Formations that aren't candidates fall back on the strategy of their last order.
  const strategy = roster.candidates.find(({ f }) => f === ally)?.strategy ?? ally.officerStrategy;
  if (strategy === 2 && isDefending(ally)) line.defenders.add(ally);
}

/**
 * Null when the centre is outside every line's radius; on a tie the earlier line wins.
 */
function nearestLine(lines: readonly DefenseLine[], center: { x: number; y: number }): DefenseLine | null {
  let nearest: DefenseLine | null = null;
  let shortest = Number.POSITIVE_INFINITY;
  for (const line of lines) {
    const distance = distanceTo(line, center);
    if (distance > line.radius || distance >= shortest) continue;
    nearest = line;
    shortest = distance;
  }
  return nearest;
}

/** Officers who defend on the line keep to their plan: they are where they are needed. */
function holdLine({ candidates, taken }: DutyRoster, line: DefenseLine): void {
  if (line.drawn) return;
  const holders = candidates.filter((candidate) => {
    if (!masters(candidate, 2) || !isDefending(candidate.f)) return false;
    return line.id === anchorLine(candidate.f) || distanceTo(line, candidate.center) <= line.radius;
  });
  // With two attackers and three holders, the two nearest are kept and the third isn't tied down
  // here.
  const needed = Math.max(1, line.attackers.length);
  for (const { f } of nearestFirst(holders, ({ center }) => distanceTo(line, center)).slice(0, needed)) {
    taken.add(f);
    line.defenders.add(f);
  }
}

/** Calls officers in: on a drawn line by numbers, at a held position one for each attacker left over. */
function reinforceLine(roster: DutyRoster, line: DefenseLine): void {
  const { attackers, defenders, drawn } = line;
  const total = attackers.reduce((sum, { strength }) => sum + strength, 0);
  // On a drawn line the shortage counts units: attackers of 6 and 4 against defenders of 3 leave
  // 7. Two officers of 5 sent to the first bring it to -3, so nobody goes to the second. At a held
  // position it counts formations: three attackers and one defender leave 2, and the nearest
  // attacker is left to that defender.
  let shortage = drawn ? total - strengthOf(roster, defenders) : attackers.length - defenders.size;
  for (const attacker of drawn ? attackers : attackers.slice(defenders.size)) {
    const duty = lineDuty(line, attacker);
    let left = attacker.strength;
    // Asked again for each attacker, because `assign` has meanwhile taken officers off the free
    // list.
    for (const { f, strength } of freeFor(roster, duty.goal, reinforces)) {
      if (shortage <= 0 || left <= 0) break;
      assign(roster, f, duty);
      roster.handled.add(attacker.threat);
      shortage -= drawn ? strength : 1;
      left = drawn ? left - strength : 0;
    }
  }
  if (defenders.size === 0 && shortage >= total) return;
  for (const { threat } of attackers) roster.handled.add(threat);
}

function strengthOf({ candidates }: DutyRoster, defenders: ReadonlySet<Formation>): number {
  let strength = 0;
  // A defender who isn't a candidate, such as a player's own formation, counts as one, whatever
  // its size.
  for (const defender of defenders) strength += candidates.find(({ f }) => f === defender)?.strength ?? 1;
  return strength;
}

function reinforces(candidate: Candidate): boolean {
  return relieves(candidate) || candidate.strategy === 1;
}

function lineDuty(line: DefenseLine, { enemy }: Attacker): DefenseResponse {
  // For a line from (0,0) to (0,100) and an enemy at (30,40) the goal is (0,40); an enemy at
  // (30,140) gives the end, (0,100). A held position has equal ends, so its goal is the anchor.
  return { kind: 'front', lineId: line.id, targetId: enemy.id, goal: nearestOn(line, enemy) };
}
