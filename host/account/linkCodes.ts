import { createHash, randomInt } from 'node:crypto';

const LIFETIME = 120_000;
const LENGTH = 8;
/** Nothing that looks like something else. */
const LETTERS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

/** Codes by which another device of the same person logs in. Only their traces are kept, and only in memory. */
export type LinkCodes = Map<string, { account: string; until: number }>;

export function inviteDevice(codes: LinkCodes, account: string): string {
  for (const [trace, { until }] of codes) if (until < Date.now()) codes.delete(trace);
  const code = Array.from({ length: LENGTH }, () => LETTERS[randomInt(LETTERS.length)]).join('');
  codes.set(traceOf(code), { account, until: Date.now() + LIFETIME });
  return code;
}

/** The account that a code leads to. It works once. */
export function useCode(codes: LinkCodes, code: string): string | null {
  const trace = traceOf(code.trim().toUpperCase());
  const invitation = codes.get(trace);
  codes.delete(trace);
  return invitation && invitation.until >= Date.now() ? invitation.account : null;
}

function traceOf(code: string): string {
  return createHash('sha256').update(code).digest('hex');
}
