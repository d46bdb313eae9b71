/*
 * Adds up the packet bytes before compression and reports them beside the totals that the link
 * counts itself. Speeds come from the difference between the link's totals now and at the last
 * sample. No timer runs here: a new sample is taken when report is called and enough time has
 * passed.
 */
import type { Clock } from '../../../network/world/clock';
import type { TrafficReport } from '../../../page/handles/sessionHandles';
import type { LinkStatus } from '../link/linkTypes';

/** What goes over the links of a room, and what was in it. */
export interface DirectTraffic extends TrafficReport {
  /** Before compression. */
  logicalUploadedBytes: number;
  logicalDownloadedBytes: number;
  byteScope: 'compressed-datachannel-with-chunk-headers';
}

export interface TrafficMeter {
  sent(bytes: number): void;
  received(bytes: number): void;
  /** Another room begins. */
  restart(): void;
  report(link: LinkStatus | undefined): DirectTraffic;
}

/** ms between two looks at how fast it goes. */
const SAMPLE = 1000;

export function createTrafficMeter(clock: Clock): TrafficMeter {
  const logical = { up: 0, down: 0 };
  const last = { up: 0, down: 0, at: clock.now() };
  const rates = { up: 0, down: 0 };
  return {
    sent(bytes) {
      logical.up += bytes;
    },
    received(bytes) {
      logical.down += bytes;
    },
    restart() {
      // The totals of the old link must go as well, or a new link that starts near 0 would show a
      // negative speed.
      for (const way of [logical, last, rates]) Object.assign(way, { up: 0, down: 0 });
      last.at = clock.now();
    },
    report(link) {
      const up = link?.sentBytes ?? 0;
      const down = link?.receivedBytes ?? 0;
      const at = clock.now();
      const passed = at - last.at;
      // Calls that come sooner get the speeds of the last sample. From 5000 to 9000 bytes in 2000
      // ms makes 4000 * 1000 / 2000 = 2000 bytes per second.
      if (passed >= SAMPLE) {
        rates.up = ((up - last.up) * 1000) / passed;
        rates.down = ((down - last.down) * 1000) / passed;
        Object.assign(last, { up, down, at });
      }
      return {
        uploadBytesPerSecond: rates.up,
        downloadBytesPerSecond: rates.down,
        totalUploadedBytes: up,
        totalDownloadedBytes: down,
        logicalUploadedBytes: logical.up,
        logicalDownloadedBytes: logical.down,
        byteScope: 'compressed-datachannel-with-chunk-headers',
        bufferedBytes: link?.bufferedBytes ?? 0,
      };
    },
  };
}
