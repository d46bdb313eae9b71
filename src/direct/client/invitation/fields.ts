/*
 * Checks the simple parts of an invitation. normalizeRules goes through requireExactFields, tests
 * the form of the three values and returns a new object with just these. It throws on a fault,
 * while isSameBuild and isHexOfLength answer false.
 */
import type { Fields } from '../../../rules/outsideRecord';
import { isDirectId } from '../../directRules';

/** The part of a build that two devices must have in common to play with each other. */
export interface InvitationRules {
  platform: string;
  version: string;
  digest: string;
}

const RULES = ['platform', 'version', 'digest'] as const;
/**
 * 'v220-room-voice' fits; a capital letter, a dot or more than 81 characters do not.
 */
const VERSION = /^v[0-9][a-z0-9-]{0,79}$/;

export function normalizeRules(value: unknown): InvitationRules {
  const { platform, version, digest } = requireExactFields(value, RULES);
  const isVersion = typeof version === 'string' && VERSION.test(version);
  if (!isHexOfLength(platform, 64) || !isHexOfLength(digest, 64) || !isVersion)
    throw new Error('Invalid RTC rules');
  return { platform, version, digest };
}

export function isSameBuild(rules: unknown, own: InvitationRules): boolean {
  // null or a number has none of the three fields, so the comparison ends in false and doesn't
  // throw.
  const other = (rules ?? {}) as Fields;
  return RULES.every((name) => other[name] === own[name]);
}

/** What an invitation doesn't need may not be in it. */
export function requireExactFields(value: unknown, names: readonly string[]): Fields {
  const isRecord = typeof value === 'object' && value !== null && !Array.isArray(value);
  const keys = isRecord ? Object.keys(value) : [];
  // Equal counts and every name present together rule out extra keys, provided that names holds no
  // duplicates.
  if (!isRecord || keys.length !== names.length || !names.every((name) => keys.includes(name)))
    throw new Error('Invalid RTC invitation fields');
  return value as Fields;
}

export function isHexOfLength(value: unknown, length: number): value is string {
  return typeof value === 'string' && value.length === length && /^[0-9a-f]*$/.test(value);
}

export const isRoomId = isDirectId;

/**
 * Each byte gives two digits, 10 becoming '0a', so 32 bytes make 64 characters.
 */
export function toHex(bytes: Uint8Array): string {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
