import { byteLength, textOf, utf8 } from '../../../network/wire/wireText';
import { fieldsOf } from '../../../rules/outsideRecord';
import type { DecodedMessage } from '../codec/codecPipe';
import type { CompressedLink } from '../codec/compressedLink';
import type { RoomSession } from './roomTypes';

/** Bytes. */
const MAX_CONTROL = 32_768;

export type Control = Readonly<Record<string, unknown>>;

/** Says something about the room itself. Throws when it can't be sent. */
export function sendControl(session: RoomSession, link: CompressedLink | null, message: object): void {
  const data = utf8(JSON.stringify(message));
  session.controlId--;
  const isSent = data.length <= MAX_CONTROL && link?.send({ data, binary: false, id: session.controlId });
  if (!isSent) throw new Error('Direct room control refused');
}

/** Whether it can be sent as one message. */
export function isShort(message: object): boolean {
  return byteLength(JSON.stringify(message)) <= MAX_CONTROL;
}

/** What a message says of the room; nothing for one that is too long to be about it. */
export function readControl({ binary, data, value, size }: DecodedMessage): Control | null {
  if (binary || (size ?? data?.length ?? 0) > MAX_CONTROL) return null;
  return fieldsOf(value ?? (data && JSON.parse(textOf(data))));
}
