/*
 * Turns battle events into places worth seeing and flies the camera there. `cameraEvents` reads
 * the events since the last call, keeps the best one for the button and then decides whether the
 * camera may go by itself. `jumpEvent` makes the flight, and needs no new event. The cursor, the
 * latest event and the times of the last input and jump live on the page, shared with the code
 * that resets the view or takes the camera back.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { reinforcementBase } from '../../page/presentation/viewerTeams';
import type { HotSpot } from '../../page/state/viewState';
import { status } from '../../page/statusLine';
import { setAttr } from '../../page/writeChanges';
import type { BattleEvent, BattleEventType } from '../../records/battleEvents';
import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { followEvents } from './eventFollow';
import { enemyFacingYaw, localBases } from './ownSide';

/** ms without camera input after which the camera follows events by itself. */
const IDLE_TIME = 600_000;
/** Battle seconds that belong to the opening. */
const FIRST_JUMP = 30;
/**
 * In ms, like the next one. Both must be exceeded: exactly 5000 ms after a jump the camera still
 * waits.
 */
const PAUSE_AFTER_INPUT = 1500;
const PAUSE_BETWEEN_JUMPS = 5000;

interface HotSpotKind<Type extends BattleEventType> {
  label: string;
  priority: number;
  /** Nothing when it is not the player's, or no longer there. */
  place(page: BattlePage, event: BattleEvent<Type>): Point | null | undefined | false;
}

/**
 * The key of an entry fixes the type of event that its `place` receives. Types without an entry
 * are passed over.
 */
const HOT_SPOTS: { readonly [Type in BattleEventType]?: HotSpotKind<Type> } = {
  capture_state: {
    label: '兵营占领争夺',
    priority: 4,
    place: ({ state }, event) =>
      event.state !== 'idle' && state.bases.find((base) => base.id === event.baseId),
  },
  research_destroyed: {
    label: '己方研究所被摧毁',
    priority: 3,
    place: ({ state }, event) => state.research.find((lab) => lab.id === event.labId && lab.team === 0),
  },
  unit_damaged: {
    label: '己方部队遭到攻击',
    priority: 2,
    place: (page, event) => ownActor(page, event.unitId),
  },
  reinforcement_arrived: {
    label: '己方增援抵达',
    priority: 1,
    place: ({ state }, event) => reinforcementBase(state, OrvaneRiVoDesignModel, event),
  },
  scouts_landed: {
    label: '空降侦察队着陆',
    priority: 1,
    place: (page, event) => ownActor(page, event.unitId),
  },
};

/** Looks through the new events of the battle, and flies to the best one when the camera may. */
export function cameraEvents(page: BattlePage): void {
  const now = performance.now();
  // Comes before the checks below, so events during a pause or a touch reach the button, but are
  // not flown to afterwards on their own account.
  const spot = newHotSpot(page);
  if (spot) {
    page.latestEvent = spot;
    const button = element('eventJump', HTMLButtonElement);
    button.disabled = false;
    setAttr(button, 'title', `转到最近事件：${spot.label}`);
  }

  if (page.state.phase !== 'running' || page.paused || page.pointers.size > 0) return;
  const follow = element('eventFollow', HTMLInputElement);
  if (!follow.checked && now - page.lastCameraInput >= IDLE_TIME) {
    followEvents(page, true);
    jumpEvent(page);
  }
  // Reads the checkbox again, as it may just have been switched on. After a jump a few lines
  // above, the fresh jump time keeps this from starting a second one.
  if (spot && follow.checked && mayJump(page, now)) jumpEvent(page);
}

/** Flies to where something happened last, or home. */
export function jumpEvent(page: BattlePage): void {
  const { state, camera } = page;
  if (state.phase !== 'running' || state.finale || page.openingCamera) return;
  // Without any event so far, home becomes the latest event and stays so until a new one replaces
  // it.
  page.latestEvent ??= quietHome(page);
  const from = camera.snapshot();
  // Kept through a chain of jumps: the way back leads to the view before the first, not to the
  // previous event.
  page.cameraReturn ??= from;
  page.cameraDirector.start(from, page.latestEvent, {
    width: WIDTH,
    height: HEIGHT,
    heading: enemyFacingYaw(page),
    reducedMotion: page.cameraMotionPreference.matches,
  });
  page.lastEventJump = performance.now();
  element('cameraBack', HTMLButtonElement).disabled = false;
  status(page, '事件', page.latestEvent.label);
  wake(page);
}

/**
 * Following by hand lifts the pause after input only; the other conditions hold for it as well. A
 * flight under way is not interrupted by a new event.
 */
function mayJump(page: BattlePage, now: number): boolean {
  return (
    !page.autoEventsCancelled &&
    !page.openingCamera &&
    !page.cameraDirector.shot &&
    page.state.elapsed >= FIRST_JUMP &&
    page.state.inputMode.kind === 'none' &&
    (page.manualEventFollow || now - page.lastCameraInput > PAUSE_AFTER_INPUT) &&
    now - page.lastEventJump > PAUSE_BETWEEN_JUMPS
  );
}

/** The most important of the new events; of equal ones the last. */
function newHotSpot(page: BattlePage): HotSpot | null {
  const { events, eventSequence } = page.state;
  let best: HotSpot | null = null;
  for (const event of events) {
    // Own keys only, since an inherited name such as "constructor" would pass a plain lookup.
    if (event.id <= page.eventCursor || !Object.hasOwn(HOT_SPOTS, event.type)) continue;
    // The compiler cannot tie the type of this event to its entry; the lookup by `event.type`
    // does.
    const kind = HOT_SPOTS[event.type] as HotSpotKind<BattleEventType>;
    // Equal priority goes on, so the later event wins: of 2, 4, 2 the 4 stays, of 2, 2 the second.
    if (kind.priority < (best?.priority ?? 0)) continue;
    const place = kind.place(page, event);
    // An event without a place leaves the best one so far untouched.
    if (!place) continue;
    best = { x: place.x, y: place.y, label: kind.label, priority: kind.priority, time: event.time };
  }
  // Moves on even when nothing was found, so each event is judged once.
  page.eventCursor = eventSequence;
  return best;
}

function quietHome(page: BattlePage): HotSpot {
  // Needs at least one base of the player's; an empty list would throw here.
  const [{ x, y }] = localBases(page);
  return { x, y, label: '己方战场', priority: 0, time: page.state.elapsed };
}

/**
 * An id that is not in the index gives false, like a dead actor or one of another team.
 */
function ownActor({ state }: BattlePage, id: string): Point | false {
  const actor = state.actorIndex.get(id);
  return actor?.alive === true && actor.team === 0 && actor;
}
