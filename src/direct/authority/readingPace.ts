import type { BattlePacket } from '../../network/wire/battlePackets';

/**
 * How fast a distant page reads. Every other second it asks how far the battle is, but not before it has read the last
 * answer: so each question tells that it knows all that was sent before that.
 */
export interface ReadingPace {
  /** A packet has left for it. */
  sent(type: BattlePacket['type']): void;
  /** One more frame would only make it later. */
  isBehind(): boolean;
}

/** ms between two questions of a page that is late. It gives up when 64 packets wait for it. */
const LATE = 2500;
/** ms between two frames. Silence would look like a lost line. */
const LONGEST_PAUSE = 1000;
/** What is left of the pause with each question that comes in time. */
const RECOVERY = 0.8;

export function createReadingPace(): ReadingPace {
  /** Packets since the last answer, and between that and the one before. */
  let unread = 0;
  let known = 0;
  let pause = 0;
  let lastFrame = Number.NEGATIVE_INFINITY;
  let lastAnswer = Number.POSITIVE_INFINITY;

  const answer = (now: number) => {
    const passed = now - lastAnswer;
    // From now on frames come as fast as it has read.
    pause = passed > LATE ? Math.min(LONGEST_PAUSE, passed / known) : pause * RECOVERY;
    lastAnswer = now;
    known = unread;
    unread = 0;
  };
  return {
    sent(type) {
      const now = performance.now();
      unread++;
      if (type === 'battle.pong') answer(now);
      else if (type === 'battle.frame' || type === 'battle.opening') lastFrame = now;
    },
    isBehind() {
      const now = performance.now();
      return now - lastFrame < (now - lastAnswer > LATE ? LONGEST_PAUSE : pause);
    },
  };
}
