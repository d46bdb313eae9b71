/*
 * Feeds whole addresses to readModes and checks what it concludes about host, launcher, build and
 * channel. A URL object serves as well as the page's location, because only four of its text
 * fields are read.
 */
import { expect, test } from 'vitest';
import { readModes } from './platformModes';

/**
 * 16 digits three times make 48, exactly the length the host's folder must have; the row with one
 * more 0 has 49 and counts as a launcher only.
 */
const HEX = '0123456789abcdef'.repeat(3);

test.each([
  [`http://127.0.0.1/${HEX}/offline/game/?platformMode=online`, 'host launcher'],
  [`http://127.0.0.1/${HEX}/offline/game/?platformMode=offline`, 'offline host launcher'],
  [`http://127.0.0.1/${HEX}/offline/game/`, ''],
  [`http://127.0.0.1/${HEX}0/offline/game/?platformMode=online`, 'launcher'],
  [`http://127.0.0.1/${HEX.toUpperCase()}/offline/game/?platformMode=online`, 'launcher'],
  [`http://localhost/${HEX}/offline/game/?platformMode=online`, 'launcher'],
  ['file:///offline/game/index.html?platformMode=online', 'offline folder'],
])('%s means: %s', (address, expected) => {
  const { offline, nativeWindows, hasLauncher, fromFolder } = readModes(new URL(address));
  const meaning = [
    offline && 'offline',
    fromFolder && 'folder',
    nativeWindows && 'host',
    hasLauncher && 'launcher',
  ];
  expect(meaning.filter(Boolean).join(' ')).toBe(expected);
});

// Without gameVersion the build is the third folder: '/a/b/v153/index.html' splits into '', 'a',
// 'b', 'v153', and index 3 is taken.
test.each([
  ['http://game/a/b/v153/index.html', 'v153', 'desktop'],
  ['http://game/a/b/v153/?gameVersion=v154&android=1', 'v154', 'mobile'],
])('%s is the build %s for the %s', (address, version, channel) => {
  expect(readModes(new URL(address))).toMatchObject({ version, channel });
});
