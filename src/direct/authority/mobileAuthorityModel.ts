import type { BattleModel } from '../../battle/battleModel';

const prepared = new WeakSet<object>();

/**
 * Lets every battle of a worker begin with the navigation of phones, which all devices of a room agree on. It changes
 * the table itself: shared battles look `create` up there.
 */
export function mobileAuthorityModel(model: BattleModel): BattleModel {
  if (prepared.has(model)) return model;
  const { create, setNavigationProfile } = model;
  if (typeof create !== 'function' || typeof setNavigationProfile !== 'function') {
    throw new Error('Reviewed mobile model required');
  }
  model.create = (seed) => {
    const s = create(seed);
    if (setNavigationProfile(s, 'mobile-reserved', s.collisionMode) !== true) {
      throw new Error('Mobile authority navigation unavailable');
    }
    return s;
  };
  prepared.add(model);
  return model;
}
