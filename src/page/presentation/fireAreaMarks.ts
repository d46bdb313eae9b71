/** How the circle of a fire order looks at a moment. */
export interface FireAreaFrame {
  color: string;
  flash: number;
  numberAlpha: number;
  alpha: number;
}

/** ms after the last shot: a flash with the number first, then a rocket circle fades. */
const FLASH = 1000;
const FADE = 800;

/** `detail`: seen in 3D, where finished artillery circles step back. */
export function fireAreaFrame(
  mark: { completedAt?: number | null } | null | undefined,
  kind: 'rocket' | 'artillery',
  now: number,
  detail = false,
): FireAreaFrame {
  const rocket = kind === 'rocket';
  const age = mark?.completedAt == null ? -1 : Math.max(0, now - mark.completedAt);
  return {
    color: rocket ? '#ffd382' : '#ffe6a1',
    flash: age >= 0 && age < FLASH ? Math.sin((Math.PI * age) / FLASH) : 0,
    numberAlpha: mark && age < FLASH ? 1 : 0,
    alpha: age < FLASH ? 1 : finishedAlpha(rocket, age, detail),
  };
}

function finishedAlpha(rocket: boolean, age: number, detail: boolean): number {
  if (rocket) return Math.max(0, 1 - (age - FLASH) / FADE);
  return detail ? 0.65 : 1;
}
