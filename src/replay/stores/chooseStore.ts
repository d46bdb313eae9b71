import { HostStore } from './hostStore';
import { nativeHost } from './nativeHost';
import { PageStore } from './pageStore';
import type { RecordingStore } from './recordingStore';

/** A host that keeps recordings goes before the page's own database. */
export function chooseStore(): RecordingStore {
  return nativeHost() || globalThis.OrvTerminalReplay === true ? new HostStore() : new PageStore();
}
