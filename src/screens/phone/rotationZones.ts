/*
 * Lets one finger turn the 3D view from two zones, or carry a zone elsewhere after a long press.
 * The handlers share a single press record: pointerdown creates it, the hold timer or a long
 * enough move decides what it does, and end clears it. Places of carried zones are stored as
 * shares of the region and applied by restore. The caller must put the region into the page and
 * then call restore, since nothing can be measured before.
 */
import { setScreenClean } from '../../page/cleanScreen';
import { deviceStorage } from '../../page/deviceStorage';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { iconPlace } from '../../page/icons';
import { capturePointer } from '../../page/pointerCapture';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import { HOLD } from '../drag/buttonDrag';
import { longPressFeedback } from '../drag/longPressFeedback';
import type { PhoneBattle } from './phoneBattle';
import { readPlaces, storedCorner, zoneCorner } from './zonePlaces';

const KEY = 'orv-mobile-rotation';
/** Pixels that a finger may tremble before it turns the view. */
const DEAD_ZONE = 24;

/** Two places beside the map from which one finger turns the 3D view. A long press moves them. */
export interface RotationZones {
  readonly region: HTMLElement;
  /** Puts the zones where the player has left them. */
  restore(): void;
  /** Ends the press that is under way. */
  end(): void;
}

interface ZonePress {
  zone: HTMLElement;
  pointer: number;
  start: Point;
  last: Point;
  /** What the finger does: nothing yet, turn the view, or carry the zone. */
  does: 'wait' | 'turn' | 'carry';
}

export function rotationZones(phone: DeviceProfile, battle: PhoneBattle): RotationZones {
  const region = makeRegion();
  const zones = [...region.children] as HTMLElement[];
  const places = readPlaces(deviceStorage.getItem(KEY));
  let press: ZonePress | null = null;
  let holding: ReturnType<typeof setTimeout> | undefined;

  const restore = () => {
    // A hidden region has no size to place the zones in, so restore has to be called again once it
    // is shown.
    if (region.hidden) return;
    const { width, height } = region.getBoundingClientRect();
    for (const [i, zone] of zones.entries()) {
      const corner = storedCorner({ width, height }, zone.getBoundingClientRect(), places[i]);
      if (corner) placeZone(zone, corner);
    }
  };

  const end = () => {
    clearTimeout(holding);
    if (!press) return;
    const { zone, pointer, does } = press;
    // Cleared before the capture is released, so that the lostpointercapture that follows finds no
    // press and does nothing.
    press = null;
    if (does === 'carry') {
      // The region must still be shown here, or middleOf would divide by a size of zero. Whoever
      // hides it calls end first.
      places[zones.indexOf(zone)] = middleOf(zone, region);
      try {
        deviceStorage.setItem(KEY, JSON.stringify(places));
      } catch {
        // It stays there for as long as the page is open.
      }
    }
    zone.classList.remove('pressed', 'dragging');
    // The capture may already be gone, and releasing a pointer that is no longer active throws.
    if (zone.hasPointerCapture(pointer)) zone.releasePointerCapture(pointer);
  };

  const carry = () => {
    if (press?.does !== 'wait') return;
    press.does = 'carry';
    press.zone.classList.add('dragging');
    longPressFeedback();
  };

  region.addEventListener('pointerdown', (event) => {
    const zone = zones.find((zone) => event.target instanceof Node && zone.contains(event.target));
    if (!zone || phone.aiming || region.hidden) return;
    // This comes before the check for a press under way, so the map doesn't get a second finger on
    // a zone either.
    event.stopPropagation();
    event.preventDefault();
    // A second finger does nothing.
    if (press) return;
    const start = { x: event.clientX, y: event.clientY };
    press = { zone, pointer: event.pointerId, start, last: start, does: 'wait' };
    capturePointer(zone, event.pointerId);
    zone.classList.add('pressed');
    holding = setTimeout(carry, HOLD);
  });

  region.addEventListener('pointermove', (event) => {
    if (press?.pointer !== event.pointerId) return;
    event.stopPropagation();
    const { zone, start, last } = press;
    const point = { x: event.clientX, y: event.clientY };
    // Updated inside the dead zone too, so the view doesn't jump when turning starts. With a
    // finger at 0, 10, 20 and 30 pixels, the first turn is by 10, not by 30.
    press.last = point;
    const dx = point.x - last.x;
    const dy = point.y - last.y;
    if (press.does === 'carry') {
      const box = zone.getBoundingClientRect();
      const { left, top, width, height } = region.getBoundingClientRect();
      // From the page to the region: a zone at 150 in a region that starts at 100, moved by 5,
      // gets 55.
      const corner = { x: box.left - left + dx, y: box.top - top + dy };
      placeZone(zone, zoneCorner({ width, height }, box, corner));
      return;
    }
    if (press.does === 'wait') {
      if (distance(point, start) < DEAD_ZONE) return;
      press.does = 'turn';
      // Without this the timer would stay pending through the turn. From here on the press can no
      // longer become a carry.
      clearTimeout(holding);
      phone.hideActions?.();
    }
    battle.rotateTouch(dx, dy);
  });

  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    region.addEventListener(type, (event) => {
      if (press?.pointer !== event.pointerId) return;
      // Read before end, which clears the press. A finger that turned the view or held long enough
      // to carry is no tap.
      const tapped = type === 'pointerup' && press.does === 'wait';
      end();
      // After an order the zones are unseen: the tap was meant for the map, where it brings all controls back.
      if (tapped && document.body.classList.contains('command-clean-ready')) setScreenClean(false);
    });
  }
  region.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  window.addEventListener('resize', restore);
  return { region, restore, end };
}

function makeRegion(): HTMLElement {
  const region = document.createElement('div');
  region.id = 'mobileRotation';
  region.title = '旋转地图';
  region.setAttribute('role', 'region');
  region.setAttribute('aria-label', '地图旋转区，长按 0.8 秒调整位置');
  // The order counts: stored places belong to the zones by index.
  for (const place of ['rotation-upper', 'rotation-lower']) {
    const zone = document.createElement('div');
    zone.className = `rotation-zone ${place}`;
    zone.append(iconPlace('rotate-cw'));
    region.append(zone);
  }
  return region;
}

function placeZone({ style }: HTMLElement, { x, y }: Point): void {
  // The other sides and the transform are reset, because values from the style sheet would still
  // shift or stretch the zone.
  Object.assign(style, { left: `${x}px`, top: `${y}px`, right: 'auto', bottom: 'auto', transform: 'none' });
}

/**
 * Shares of the region rather than pixels, so a place still fits after the screen turns. A zone 80
 * wide, 60 from the left of a region 400 wide, gives x = (60 + 40) / 400 = 0.25.
 */
function middleOf(zone: HTMLElement, region: HTMLElement): Point {
  const box = zone.getBoundingClientRect();
  const { left, top, width, height } = region.getBoundingClientRect();
  return { x: (box.left + box.width / 2 - left) / width, y: (box.top + box.height / 2 - top) / height };
}
