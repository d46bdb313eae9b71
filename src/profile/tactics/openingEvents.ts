/** Battle seconds from the end of the opening move until events are followed, if nobody touches the view. */
const FOLLOW_DELAY = 60;

export function openingAutoDeadline(elapsed: number, hadInput: boolean): number | null {
  return hadInput ? null : elapsed + FOLLOW_DELAY;
}

export function autoEventReady(deadline: number | null, elapsed: number): boolean {
  return deadline !== null && elapsed >= deadline;
}
