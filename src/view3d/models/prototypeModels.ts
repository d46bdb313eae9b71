import { isTankRole } from '../../rules/combat/vehicleRoles';
import { atlasTile, type Cover, coverColor, type ModelPart } from './covers';
import { contains, loftedGeometry, rings } from './loftedShapes';
import type { AddPart, Appearance, TankShape } from './modelTypes';
import { placeParts } from './partRows';
import { soldierParts } from './soldierParts';
import { supportVehicleParts } from './supportVehicleParts';
import { isTankDesign, SILHOUETTES, type TankDimensions, tankShape } from './tankDesigns';
import { tankParts } from './tankParts';

/** Silhouettes and part lists of soldiers, tanks and support vehicles. */
export const OrvaneRiVoPrototypeModels = {
  DESIGNS: SILHOUETTES,
  rings,
  contains,
  primitive: loftedGeometry,
  tank,
  build,
};

/** A tank's record as it is drawn; that of an unknown design stays as it is. */
function tank<Known extends TankDimensions>(design: string, existing: Known): Known | TankShape {
  return isTankDesign(design) ? tankShape(design, existing) : existing;
}

/**
 * Places the parts of a kind and tells whether this look has such a model. `low`: with tiles of the atlas as tints, not
 * colours. `distant`: without what nobody sees from afar.
 */
export function build(kind: string, look: Appearance, part: AddPart, low = false, distant = false): boolean {
  const parts = partsOf(kind, look, low, distant);
  if (!parts) return false;
  placeParts(parts, part, low ? atlasTile : (cover: Cover) => coverColor(cover, look));
  return true;
}

function partsOf(
  kind: string,
  look: Appearance,
  low: boolean,
  distant: boolean,
): readonly ModelPart[] | null {
  const parts = supportVehicleParts(kind, look, low, distant) ?? soldierParts(kind, look, low, distant);
  if (parts) return parts;
  const isTank = isTankRole(look.role);
  return isTank && isTankDesign(look.design) ? tankParts(kind, look, distant) : null;
}
