/** What a failure says, whoever has thrown it. */
export function reasonOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}

/**
 * Whether a text was written for players, which is to say in Chinese. A browser tells its troubles in English, but
 * quotes what it couldn't read.
 */
export function isForPlayers(text: string): boolean {
  return /\p{Script=Han}/u.test(text.replace(/['"].*['"]/s, ''));
}
