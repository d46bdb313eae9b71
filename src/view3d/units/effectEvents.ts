import type { Visible } from '../../page/handles/visible';
import type { BattleEvent } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';
import { explosion, LONGEST_EFFECT } from './blasts';
import { isLight } from './effectRecord';
import { isInView, WIDE_MARGIN } from './sight';
import type { Units } from './units';

/** Events of a battle that one sees burst or flash. */
export type EffectEvent = BattleEvent<'impact' | 'weapon_fired' | 'shield_impact' | 'missile_intercepted'>;

const HEAVY_EFFECTS = 48;
const LIGHT_EFFECTS = 24;
const LIGHT_SECONDS = 0.65;

/** Takes the new events over, lets go of the old ones, and draws the rest. */
export function drawEffects(units: Units, s: BattleState, observed: Visible): void {
  if (s.phase === 'running') gatherEvents(units, s);
  else units.effectEvents.length = 0;
  units.eventCursor = s.eventSequence;
  dropOldEvents(units, s.elapsed);
  for (const event of units.effectEvents) {
    if (isInView(units, event.position, WIDE_MARGIN)) explosion(units, event, s.elapsed, observed);
  }
}

function gatherEvents({ effectEvents, eventCursor }: Units, { events }: BattleState): void {
  for (const event of events) if (event.id > eventCursor && isEffect(event)) effectEvents.push(event);
}

function isEffect(event: BattleEvent): event is EffectEvent {
  const { type } = event;
  return (
    type === 'impact' || type === 'weapon_fired' || type === 'shield_impact' || type === 'missile_intercepted'
  );
}

/** Keeps the newest heavy blasts and then the newest light ones, each kind for its time. */
function dropOldEvents(units: Units, time: number): void {
  const heavy: EffectEvent[] = [];
  const light: EffectEvent[] = [];
  for (const event of units.effectEvents) {
    const age = time - event.time;
    if (isHeavy(event)) {
      if (age < LONGEST_EFFECT) heavy.push(event);
    } else if (age < LIGHT_SECONDS) {
      light.push(event);
    }
  }
  units.effectEvents.length = 0;
  units.effectEvents.push(...heavy.slice(-HEAVY_EFFECTS), ...light.slice(-LIGHT_EFFECTS));
}

function isHeavy({ type, kind }: EffectEvent): boolean {
  return (type === 'impact' || type === 'missile_intercepted') && !isLight(kind);
}
