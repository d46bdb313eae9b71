/** A clock of minutes and seconds; an hour and forty minutes read 100:00. */
export function time(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`;
}

/** What a countdown shows. Battle time is a sum of small steps and may miss a whole second by a hair. */
export function secondsLeft(seconds: number): number {
  return Math.max(0, Math.ceil(seconds - 1e-8));
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}
