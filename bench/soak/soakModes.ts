import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import type { BattleState, CollisionMode, NavigationProfile } from '../../src/records/battleTypes';
import { COLLISION_MODES } from '../../src/rules/collision/collisionModes';

/** Under which rules of movement a match is played: all that players can choose between. */
export interface SoakMode {
  name: string;
  profile: NavigationProfile;
  collision: CollisionMode;
  /** A rule of the desktop profile that is switched off. */
  without?: 'barracksPassThrough' | 'dangerRadius';
  /** Two people fight each other, as over the network. */
  shared?: boolean;
}

export const MODES: readonly SoakMode[] = [
  ...COLLISION_MODES.flatMap((collision): SoakMode[] => [
    { name: `desktop ${collision}`, profile: 'desktop', collision },
    { name: `phone ${collision}`, profile: 'mobile-reserved', collision },
    { name: `walls ${collision}`, profile: 'desktop', collision, without: 'barracksPassThrough' },
  ]),
  { name: 'shared', profile: 'mobile-reserved', collision: 'none', shared: true },
];

export function enterMode(s: BattleState, { profile, collision, without }: SoakMode): void {
  M.setNavigationProfile(s, profile, collision);
  if (without) M.setNavigationTest(s, without, false);
}
