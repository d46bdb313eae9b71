import { fogMask } from '../../page/presentation/fogViews';
import { renderOptions } from '../../page/renderOptions';
import type { BattleState } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';
import type { Units } from './units';

/** Everything that the drawn units follow from. */
export interface UpdateKey {
  state: BattleState;
  time: number;
  sequence: number;
  units: BattleState['units'];
  enemies: BattleState['enemies'];
  selected: string | null;
  mask: number;
  options: string;
  /** Steps of page time, while actors glide on between two frames of a battle that is computed elsewhere. */
  motion: number;
  /** Steps of page time, while a regiment shines up. */
  flash: number;
  view: readonly number[];
}

const STEP_MS = 50;
const NO_VIEW: readonly number[] = [];

/** Whether anything would be drawn differently than at the last update; remembers what is drawn now. */
export function hasChanged(units: Units, s: BattleState, camera: Camera | null | undefined): boolean {
  const now = performance.now();
  const flash = units.flash();
  const key: UpdateKey = {
    state: s,
    time: s.elapsed,
    sequence: s.eventSequence,
    units: s.units,
    enemies: s.enemies,
    selected: s.selectedFormation,
    mask: fogMask(s),
    options: JSON.stringify(renderOptions()),
    motion: s.network && !s.localSession && !units.paused ? Math.floor(now / STEP_MS) : 0,
    flash: flash ? Math.max(0, Math.ceil((flash.until - now) / STEP_MS)) : 0,
    view: camera ? viewOf(camera) : NO_VIEW,
  };
  const last = units.lastUpdate;
  units.lastUpdate = key;
  return !last || !isSame(key, last);
}

function viewOf({ x, y, zoom, yaw, pitch, rect }: Camera): number[] {
  return [x, y, zoom, yaw, pitch, rect.w, rect.h];
}

function isSame(key: UpdateKey, last: UpdateKey): boolean {
  return (
    key.time === last.time &&
    key.state === last.state &&
    key.sequence === last.sequence &&
    key.units === last.units &&
    key.enemies === last.enemies &&
    key.selected === last.selected &&
    key.mask === last.mask &&
    key.motion === last.motion &&
    key.flash === last.flash &&
    key.options === last.options &&
    key.view.length === last.view.length &&
    key.view.every((value, i) => value === last.view[i])
  );
}
