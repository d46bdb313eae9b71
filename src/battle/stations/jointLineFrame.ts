import type { JointTransform, Point } from '../../records/battleTypes';
import { HEIGHT } from '../../rules/battlefield/battlefieldLayout';
import { clamp } from '../../rules/clamp';

/** How a line that is laid out at the middle height of the map is moved, turned and widened. */
export function jointPlacement(x: number, y: number, heading = 0, size = 1): JointTransform {
  return { originX: x, originY: HEIGHT / 2, x, y, heading, scale: clamp(size, 0.8, 1.4) };
}

/** From the line's own frame to the map, or back. */
export function jointPoint(p: Point, transform: JointTransform | null | undefined, inverse = false): Point {
  if (!transform) return { x: p.x, y: p.y };
  const { originX, originY, x, y, scale } = transform;
  const ahead = Math.cos(transform.heading);
  const aside = Math.sin(transform.heading);
  if (inverse) {
    const dx = p.x - x;
    const dy = p.y - y;
    return {
      x: (dx * ahead + dy * aside) / scale + originX,
      y: (-dx * aside + dy * ahead) / scale + originY,
    };
  }
  const dx = p.x - originX;
  const dy = p.y - originY;
  return { x: (dx * ahead - dy * aside) * scale + x, y: (dx * aside + dy * ahead) * scale + y };
}
