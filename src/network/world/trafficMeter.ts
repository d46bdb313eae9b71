import type { TrafficReport } from '../../page/handles/sessionHandles';
import { telemetryActive } from '../../page/telemetryActive';
import { writeReadout } from '../../page/writeChanges';
import { byteLength } from '../wire/wireText';
import type { Clock } from './clock';

/** What goes over the line. It counts nothing while the player has switched the readouts off. */
export interface TrafficMeter {
  sent(text: string): void;
  received(bytes: number): void;
  /** The totals are those of one room. */
  follow(room: string): void;
  /** Shows what has gone over the line since the last time. */
  update(): void;
  /** No battle runs. */
  rest(): void;
  report(bufferedBytes: number): TrafficReport;
}

const MEGABYTE = 1_000_000;

export function createTrafficMeter(clock: Clock): TrafficMeter {
  const interval = { up: 0, down: 0, from: clock.now() };
  const rates = { up: 0, down: 0 };
  const totals = { up: 0, down: 0 };
  let measured: string | null = null;

  const restart = () => Object.assign(interval, { up: 0, down: 0, from: clock.now() });
  const count = (way: 'up' | 'down', bytes: number) => {
    interval[way] += bytes;
    totals[way] += bytes;
  };
  return {
    sent(text) {
      if (telemetryActive()) count('up', byteLength(text));
    },
    received(bytes) {
      if (telemetryActive()) count('down', bytes);
    },
    follow(room) {
      if (room === measured) return;
      measured = room;
      Object.assign(totals, { up: 0, down: 0 });
    },
    update() {
      const seconds = (clock.now() - interval.from) / 1000;
      if (telemetryActive() && seconds > 0) {
        Object.assign(rates, { up: interval.up / seconds, down: interval.down / seconds });
        writeReadout('serverTraffic', `↑${kibibytes(rates.up)} ↓${kibibytes(rates.down)} KiB/s`);
        writeReadout('serverTrafficTotal', `总 ↑${megabytes(totals.up)} ↓${megabytes(totals.down)} MB`);
      }
      restart();
    },
    rest() {
      Object.assign(rates, { up: 0, down: 0 });
      restart();
    },
    report: (bufferedBytes) => ({
      uploadBytesPerSecond: rates.up,
      downloadBytesPerSecond: rates.down,
      totalUploadedBytes: totals.up,
      totalDownloadedBytes: totals.down,
      bufferedBytes,
    }),
  };
}

function kibibytes(bytes: number): string {
  return (bytes / 1024).toFixed(1);
}

function megabytes(bytes: number): number {
  return Math.floor(bytes / MEGABYTE);
}
