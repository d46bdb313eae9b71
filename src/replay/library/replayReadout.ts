import { element } from '../../page/pageElements';
import { setText } from '../../page/writeChanges';
import type { Player } from '../replayPlayer';
import { duration } from './recordingTexts';

/** A replay begins without the bar, in the fog of the player's side and with a free camera. */
export function resetBar(length: number): void {
  element('replayControls').hidden = true;
  element('replaySeek', HTMLInputElement).max = String(length);
  element('replayCamera', HTMLSelectElement).value = 'free';
  element('replayOwnFog', HTMLInputElement).checked = true;
  element('replayEnemyFog', HTMLInputElement).checked = false;
}

/** Runs in every frame of a replay: writes only what has changed, and nothing while the bar is hidden. */
export function updateControls(player: Player): void {
  if (element('replayControls').hidden) return;
  setText(element('replayClock'), `${duration(player.time)} / ${duration(player.duration)}`);
  const slider = element('replaySeek', HTMLInputElement);
  const value = String(Math.min(Number(player.time.toFixed(1)), player.duration));
  if (slider.value !== value) slider.value = value;
}
