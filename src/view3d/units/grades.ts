import type { Actor } from '../../records/battleTypes';
import type { Units } from './units';

/** How steep the ground was under a vehicle, along its heading. */
export interface Grade {
  x: number;
  y: number;
  heading: number;
  grade: number;
}

const REACH = 10;

/** Measured anew only after the vehicle has moved or turned. */
export function gradeUnder({ T, grades }: Units, a: Actor): number {
  const { x, y, heading } = a;
  const known = grades.get(a);
  if (known && known.x === x && known.y === y && known.heading === heading) return known.grade;
  const dx = REACH * Math.cos(heading);
  const dy = REACH * Math.sin(heading);
  const grade = (T.heightAt(x + dx, y + dy) - T.heightAt(x - dx, y - dy)) / (2 * REACH);
  grades.set(a, { x, y, heading, grade });
  return grade;
}
