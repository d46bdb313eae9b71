import type { DeviceProfile } from '../../page/handles/deviceProfile';
import type { RenderOptions } from '../../page/renderOptions';

/** What a browser tells about itself and its device. */
export interface DeviceFacts {
  /** The query of the page's address. */
  query: string;
  coarsePointer: boolean;
  width: number;
  height: number;
  userAgent: string;
  /** Gigabytes. Not every browser tells this, nor the processors. */
  memory?: number;
  processors?: number;
}

/** Sides of a tablet, the shorter one at least and the longer one at most. Larger touch screens are desktops. */
const TABLET_SHORTER = 600;
const TABLET_LONGER = 1400;

type RenderBudget = Pick<DeviceProfile, 'renderInterval' | 'pixelRatio'>;

const VERY_OLD: RenderBudget = { renderInterval: 1000 / 24, pixelRatio: 0.75 };
const CONSTRAINED: RenderBudget = { renderInterval: 1000 / 30, pixelRatio: 1 };
const QUALITY: RenderBudget = { renderInterval: 1000 / 60, pixelRatio: 2 };
const DESKTOP: RenderBudget = { renderInterval: 15, pixelRatio: 2 };

/** Decides once, before anything is drawn, how the page treats this device. */
export function deviceProfile(facts: DeviceFacts): DeviceProfile {
  const query = new URLSearchParams(facts.query);
  const requested = query.get('android') === '1';
  const tablet = !requested && isTouchTablet(facts);
  const enabled = requested || tablet;

  const android = versionAfter(/Android\s+(\d+)/, facts);
  const engine = versionAfter(/Chrom(?:e|ium)\/(\d+)/, facts);
  const oldEngine = engine >= 1 && engine <= 79;
  const weak = isWeak(facts);
  const isLegacy = android >= 1 && android <= 6 && (oldEngine || weak);

  const asked = query.get('compat');
  const wanted = asked === 'full' || asked === 'legacy' ? asked : isLegacy ? 'legacy' : 'full';
  const compatibilityTier = enabled ? wanted : 'full';
  const veryOld = enabled && compatibilityTier === 'legacy';
  const constrainedFull = enabled && !veryOld && ((android >= 1 && android <= 9 && weak) || oldEngine);
  return {
    enabled,
    tablet,
    compatibilityTier,
    performanceTier: veryOld ? 'very-old' : 'full',
    veryOld,
    constrainedFull,
    qualityDefault: enabled && !veryOld && !constrainedFull,
    paused: false,
    reducedEffects: veryOld,
    ...budgetOf({ enabled, veryOld, constrainedFull }),
  };
}

/** The player may ask a phone for more pixels or fewer pictures, but not for more pictures than it can draw. */
export function applyRendering(profile: DeviceProfile, options: Partial<RenderOptions>): void {
  if (!profile.enabled) return;
  const { renderInterval } = budgetOf(profile);
  profile.renderInterval = Math.max(renderInterval, 1000 / (options.smoothMotion ? 60 : 30));
  const plain = profile.veryOld ? VERY_OLD.pixelRatio : 1;
  profile.pixelRatio = options.highResolution ? 2 : plain;
}

function budgetOf(tier: Pick<DeviceProfile, 'enabled' | 'veryOld' | 'constrainedFull'>): RenderBudget {
  if (!tier.enabled) return DESKTOP;
  if (tier.veryOld) return VERY_OLD;
  return tier.constrainedFull ? CONSTRAINED : QUALITY;
}

function isTouchTablet({ coarsePointer, width, height }: DeviceFacts): boolean {
  return (
    coarsePointer && Math.min(width, height) >= TABLET_SHORTER && Math.max(width, height) <= TABLET_LONGER
  );
}

function isWeak({ memory = 0, processors = 0 }: DeviceFacts): boolean {
  return memory > 0 && memory <= 1 && processors > 0 && processors <= 2;
}

/** 0 when the browser names no such version. */
function versionAfter(name: RegExp, { userAgent }: DeviceFacts): number {
  return Number(name.exec(userAgent)?.[1] ?? 0);
}
