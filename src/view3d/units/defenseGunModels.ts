import type { Visible } from '../../page/handles/visible';
import { fogOwn } from '../../page/presentation/fogViews';
import { renderOptions } from '../../page/renderOptions';
import type { Base, BattleState, Lab } from '../../records/battleTypes';
import { type DefenseGun, sample } from '../../view/defenseGuns';
import { isRuined } from '../diorama/ruins';
import { add } from './addPart';
import { isInView, WIDE_MARGIN } from './sight';
import { type Eye, streak } from './tracers';
import type { Units } from './units';

/** The guns of barracks and finished laboratories that are in view. */
export function drawDefenseGuns(units: Units, s: BattleState, observed: Visible, eye: Eye): void {
  let site: Base | Lab | null = null;
  for (const { base } of sample(s, units.T)) {
    if (base === site) continue;
    site = base;
    if (isRuined(site, s)) continue;
    const seen = isInView(units, site, WIDE_MARGIN) && (fogOwn(s, site) || observed(site));
    if (seen) drawBaseDefense(units, s, site, eye);
  }
}

/** The guns of one barracks or laboratory, and what they fire. */
export function drawBaseDefense(units: Units, s: BattleState, base: Pick<Base, 'id'>, eye: Eye): void {
  for (const gun of sample(s, units.T)) if (gun.base.id === base.id) drawGun(units, gun, eye);
}

/** Guns aim from inside the roof, as the battle has it; they are seen on top of its net. */
const ON_ROOF = 6;

function drawGun(units: Units, { from, angle, tilt, active, rounds }: DefenseGun, eye: Eye): void {
  const { x, y } = from;
  const z = from.z + ON_ROOF;
  add(units, 'body', x, y, z - 4, 9, 9, 7, angle, '#a7b0a3');
  add(units, 'detail', x, y, z, 14, 5, 4, angle, '#626e63', 1, tilt, true);
  if (active) {
    const out = 14 * Math.cos(tilt);
    const atX = x + Math.cos(angle) * out;
    const atY = y + Math.sin(angle) * out;
    const atZ = z - 14 * Math.sin(tilt);
    add(units, 'muzzle', atX, atY, atZ, 18, 9, 4.5, angle, '#fff2ae', 0.8, tilt, true);
  }
  if (renderOptions().bullets === false) return;
  for (const round of rounds) streak(units, round.from, round.to, round.width, round.color, eye);
}
