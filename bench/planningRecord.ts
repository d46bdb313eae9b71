import { planningClock } from '../src/battle/motion/planningClock';

/**
 * How many routes a step plans depends on the clock. The record lets a battle be fought again exactly as it
 * was, so that every step can be timed several times, and it knows what the planning took of a step.
 */
export class PlanningRecord {
  private readonly readings: number[] = [];
  private next = 0;
  private first = 0;
  private last = 0;

  /** Runs a battle; the first run is recorded, all others repeat it. */
  run(battle: () => void): void {
    const { now } = planningClock;
    const replaying = this.readings.length > 0;
    this.next = 0;
    planningClock.now = () => {
      this.last = now();
      if (this.first === 0) this.first = this.last;
      if (!replaying) this.readings.push(this.last);
      return this.readings[this.next++];
    };
    try {
      battle();
    } finally {
      planningClock.now = now;
    }
  }

  /** Milliseconds from the first to the last look at the clock since the last call. */
  spent(): number {
    const spent = this.last - this.first;
    this.first = 0;
    this.last = 0;
    return spent;
  }
}
