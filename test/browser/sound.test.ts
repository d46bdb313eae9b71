/*
 * Plays one battle and its rematch with sound and measures what goes to the loudspeaker. A hook
 * laid over `AudioNode.connect` taps the node that is joined to the destination, and puts two
 * probes in the window, `loudness` and `openness`. The test polls them through pause, loss of
 * focus, a hidden document and a new deployment, and at the end asks the game for its own count of
 * audio errors.
 */
import { expect, test } from 'vitest';
import { battlePages, startBattle } from './battlePage';

const openBattlePage = battlePages();

declare global {
  /** The loudest sample that has left the page in the last third of a second. */
  var loudness: () => number;
  /** What the page lets through of it: less while another window has the focus. */
  var openness: () => number | undefined;
}

test('a fight is heard, but not while it is paused or out of sight, and so is the next one', async () => {
  const { page, troubles } = await openBattlePage();
  // An init script runs in documents loaded after it was added, so the open page has to be
  // reloaded. The hook is then in place before the page joins its first node.
  await page.addInitScript(listenAtTheDoor);
  await page.reload();
  const isHeard = () => page.evaluate(() => loudness() > 0.0001);
  const expectSound = (heard: boolean) => expect.poll(isHeard).toBe(heard);

  // The armies have met by then, and fire without a break.
  await startBattle(page, 110);
  await expectSound(true);
  await page.click('#pauseButton');
  await expectSound(false);
  // Nothing flows there now, and all the same it follows.
  for (const [event, level] of [
    ['blur', 0.24],
    ['focus', 1],
  ] as const) {
    await page.evaluate((type) => dispatchEvent(new Event(type)), event);
    await expect.poll(() => page.evaluate(() => openness())).toBeCloseTo(level);
  }
  await page.click('#pauseButton');
  await expectSound(true);

  await page.evaluate(() => {
    // An own property hides the getter of the prototype. It has to be configurable, or the delete
    // below would fail and the page would stay hidden.
    Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await expect.poll(() => page.evaluate(() => orvaneRiVoDesign?.getPresentation().voices)).toBe(0);
  await page.evaluate(() => {
    Reflect.deleteProperty(document, 'hidden');
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await page.click('#deployButton');
  await expect.poll(() => page.evaluate(() => orvaneRiVoDesign?.getPresentation().voices)).toBeGreaterThan(0);
  await expectSound(true);
  const audio = await page.evaluate(() => orvaneRiVoDesign?.getPresentation().audio);
  expect(audio).toMatchObject({ errors: 0, invalidClips: [] });
  expect(troubles).toEqual([]);
});

function listenAtTheDoor(): void {
  const { connect } = AudioNode.prototype as { connect(target: AudioNode, ...ports: number[]): AudioNode };
  let ear: AnalyserNode | undefined;
  let door: AudioNode | undefined;
  Object.assign(AudioNode.prototype, {
    connect(this: AudioNode, target: AudioNode, ...ports: number[]) {
      if (target === this.context.destination) {
        // The analyser hangs beside the path to the destination, and its output leads nowhere, so
        // listening changes nothing of what is heard.
        ear = new AnalyserNode(this.context, { fftSize: 16_384 });
        connect.call(this, ear);
        door = this;
      }
      return connect.call(this, target, ...ports);
    },
  });
  globalThis.openness = () => (door instanceof GainNode ? door.gain.value : undefined);
  globalThis.loudness = () => {
    // At 48,000 samples a second 16,384 are 0.34 s. While nothing is joined to the destination the
    // array stays zero, which counts as silence.
    const samples = new Float32Array(16_384);
    ear?.getFloatTimeDomainData(samples);
    return samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  };
}
