// Comes in the page's head, before anything is drawn: all that follows asks what kind of device this is.
import { applyRendering, deviceProfile } from '../../../src/screens/phone/deviceTier';
import { fitLegacyViewport } from '../../../src/screens/phone/legacyViewport';

const { deviceMemory }: Navigator & { deviceMemory?: number } = navigator;
const profile = deviceProfile({
  query: location.search,
  coarsePointer: matchMedia('(pointer: coarse)').matches,
  width: window.innerWidth || 0,
  height: window.innerHeight || 0,
  userAgent: navigator.userAgent,
  memory: deviceMemory,
  processors: navigator.hardwareConcurrency,
});
profile.applyRendering = (options) => applyRendering(profile, options);
globalThis.OrvaneRiVoMobile = profile;

if (profile.enabled) {
  document.documentElement.classList.add('android-game');
  fitLegacyViewport();
}
