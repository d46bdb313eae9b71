/*
 * Gives takeDescription a connection without getTransceivers and expects the answer to an offer to
 * pass the microphone's track to addTrack: 'voice' goes in through getAudioTracks and must arrive
 * once, unchanged.
 */
import { expect, test } from 'vitest';
import { takeDescription, type VoicePeer } from './teamVoicePeer';

test('a browser without transceivers answers a call with the microphone as a track', async () => {
  const sent: unknown[] = [];
  const connection = {
    addTrack: (track: unknown) => sent.push(track),
    setRemoteDescription() {},
    createAnswer() {},
    setLocalDescription() {},
  };
  const peer = { connection, candidates: [], audio: null, sender: null } as unknown as VoicePeer;
  const microphone = { getAudioTracks: () => ['voice'] } as unknown as MediaStream;
  await takeDescription(peer, { type: 'offer' }, () => microphone);
  expect(sent).toEqual(['voice']);
});
