/*
 * Checks how many seconds one tick of the reward video counts, given the last position, the state
 * of playback and whether the page is hidden.
 */
import { expect, test } from 'vitest';
import { watchedSince } from './rewardVideo';

/**
 * From position 10 to 11 counts 1; from 1 the step of 10 is cut to 1.3; from 15 the step of -4
 * becomes 0.
 */
const playing = { currentTime: 11, paused: false, seeking: false, playbackRate: 1 };

test.each([
  ['what was played since', 10, {}, false, 1],
  ['little of a jump ahead', 1, {}, false, 1.3],
  ['nothing when the video begins again', 15, {}, false, 0],
  ['nothing in a hidden page', 10, {}, true, 0],
  ['nothing while it pauses', 10, { paused: true }, false, 0],
  ['nothing while it is searched', 10, { seeking: true }, false, 0],
  ['nothing at double speed', 10, { playbackRate: 2 }, false, 0],
])('a tick counts %s', (_, position, video, isHidden, seconds) => {
  expect(watchedSince(position, { ...playing, ...video }, isHidden)).toBe(seconds);
});
