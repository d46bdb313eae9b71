import { isLegacyPage } from './legacyRouting';

interface Supplement {
  /** Seen from the page. */
  script: string;
  isNeeded(): boolean;
}

const onLegacyPage = () => isLegacyPage(location);

/** Those that come first may be used by those that follow. */
const SUPPLEMENTS: Supplement[] = [
  {
    script: 'orvane-rivo-utf8.js',
    isNeeded: () => !('TextEncoder' in window && 'TextDecoder' in window),
  },
  {
    script: 'vendor/standard-library.js',
    isNeeded: () =>
      !(
        ['at', 'toReversed', 'findLastIndex', 'flatMap'].every((name) => name in Array.prototype) &&
        ['hasOwn', 'fromEntries'].every((name) => name in Object)
      ),
  },
  { script: 'vendor/resize-observer.js', isNeeded: () => !('ResizeObserver' in window) },
  { script: 'legacy/orvane-rivo-legacy-runtime.js', isNeeded: onLegacyPage },
  { script: 'legacy/pointer-events.js', isNeeded: () => onLegacyPage() && !('PointerEvent' in window) },
  { script: 'legacy/fetch.js', isNeeded: () => onLegacyPage() && !('fetch' in window) },
];

/** Written into the page while it is read, so that they run before its next script. */
export function writeSupplements(): void {
  SUPPLEMENTS.filter(({ isNeeded }) => isNeeded()).forEach(({ script }) => {
    document.write(`<script src="${script}"></script>`);
  });
}
