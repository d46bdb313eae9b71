/** Sizes that the styles need where an engine can't measure the visible part of the screen by itself. */
const NEEDED = [
  ['height', '100dvh'],
  ['inset', '0'],
  ['width', 'min(100px, 100vw)'],
] as const;

const NATIVE_CHANGES = ['orvane-native-resize', 'orvane-native-resume'];

/** Tells the styles of an older engine how large the screen is, now and whenever that changes. */
export function fitLegacyViewport(): void {
  if (NEEDED.every(([property, value]) => globalThis.CSS?.supports?.(property, value))) return;
  document.documentElement.classList.add('legacy-viewport');
  fitViewport();
  for (const type of ['resize', ...NATIVE_CHANGES]) window.addEventListener(type, fitViewport);
  window.visualViewport?.addEventListener('resize', fitViewport);
}

function fitViewport(): void {
  const { width, height } = hostViewport() ?? {
    width: window.visualViewport?.width ?? window.innerWidth,
    height: window.visualViewport?.height ?? window.innerHeight,
  };
  const { style } = document.documentElement;
  style.setProperty('--orv-viewport-height', `${Math.round(height)}px`);
  style.setProperty('--orv-viewport-width', `${Math.round(width)}px`);
}

/** The app knows what its bars leave free. */
export function hostViewport(): { width: number; height: number } | null {
  try {
    const { width, height } = JSON.parse(globalThis.OrvaneAndroid?.viewport?.() || '{}');
    return width > 0 && height > 0 ? { width, height } : null;
  } catch {
    return null;
  }
}
