import type { BattlePacket } from '../../network/wire/battlePackets';

/**
 * How fast a distant page reads. Every other second it asks how far the battle is, but not before it has read the last
 * answer: so each question tells that it knows all that was sent before that.
 */
export interface ReadingPace {
  /** A packet has left for it. */
  sent(type: BattlePacket['type'], size: number): void;
  /** One more frame would only make it later. */
  isBehind(): boolean;
}

/** ms between two questions of a page that is late. It gives up when 64 packets wait for it. */
const LATE = 2500;
/** ms between two frames. Silence would look like a lost line. */
const LONGEST_PAUSE = 1000;
/** Bytes since its last question after which a page rests, and ms for which it does at most. It gives up at 2 MiB. */
const MOST_BYTES = 1.5 * 1024 * 1024;
const LONGEST_REST = 8000;
/** What is left of the pause with each question that comes in time. */
const RECOVERY = 0.8;

export function createReadingPace(): ReadingPace {
  /** Packets since the last answer, and between that and the one before. */
  let unread = 0;
  let known = 0;
  /** Since the last answer. Before its first question a page is still getting ready, and must hear of everything. */
  let bytes = Number.NEGATIVE_INFINITY;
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
    bytes = 0;
  };
  return {
    sent(type, size) {
      const now = performance.now();
      unread++;
      bytes += size;
      if (type === 'battle.pong') answer(now);
      else if (type === 'battle.frame' || type === 'battle.opening') lastFrame = now;
    },
    isBehind() {
      const now = performance.now();
      if (bytes > MOST_BYTES) return now - lastFrame < LONGEST_REST;
      return now - lastFrame < (now - lastAnswer > LATE ? LONGEST_PAUSE : pause);
    },
  };
}
