import type { Formation, LayoutShape } from '../../records/battleTypes';

/** The shape of every opening order. */
export function openingShape(): LayoutShape {
  return '保持';
}

export function openingFacing(f: Formation): number {
  return f.stationOrigin?.heading ?? f.orderFacing ?? 0;
}
