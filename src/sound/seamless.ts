import { bufferOf, type SoundBuffer, type SoundOutput } from './soundOutput';

/** Quieter than this counts as the silence around a sound. */
const SILENCE = 0.015;
const LONGEST_BLEND = 0.12;
const SHORTEST_BLEND = 8;

/** A copy that can be looped: without the silence around it, and with its end blended into its beginning. */
export function seamless(output: SoundOutput, buffer: SoundBuffer): SoundBuffer {
  const all = buffer.getChannelData(0);
  let from = 0;
  let to = all.length;
  while (from < to && Math.abs(all[from]) < SILENCE) from++;
  while (to > from && Math.abs(all[to - 1]) < SILENCE) to--;
  const sound = all.subarray(from, to);
  const fade = Math.floor(Math.min(LONGEST_BLEND * buffer.sampleRate, sound.length / 4));
  if (fade < SHORTEST_BLEND) return buffer;

  const copy = sound.slice(0, sound.length - fade);
  for (let i = 0; i < fade; i++) {
    const head = i / fade;
    copy[i] = head * sound[i] + (1 - head) * sound[copy.length + i];
  }
  return bufferOf(output, new Float32Array(copy), buffer.sampleRate);
}
