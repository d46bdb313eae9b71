/** Which build a device runs. Devices that play together have all of it in common. */
export interface DirectRules {
  protocol: number;
  platform: string;
  /** As in "v220-room-voice": shared battles begin as that release does. */
  version: string;
  digest: string;
  channel: 'desktop' | 'mobile';
  protection: string;
  navigation: string;
}

/** The most bytes of one packet, and of all that are still on their way to a player. */
export const MAX_STATE = 2 * 1024 * 1024;
/** The longest command, in characters and in bytes. */
export const MAX_COMMAND = 32 * 1024;

const ID = /^[A-Za-z0-9_-]{1,64}$/;

/** Whether something can name a player, a room or a battle. */
export function isDirectId(value: unknown): value is string {
  return typeof value === 'string' && ID.test(value);
}
