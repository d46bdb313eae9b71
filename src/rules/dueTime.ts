/** Whether a due time has come. A time that was never set counts as reached. */
export function due(now: number, time: number | null | undefined): boolean {
  return time == null || now >= time;
}
