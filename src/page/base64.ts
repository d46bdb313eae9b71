/** A function takes only so many arguments. */
const PIECE = 0x8000;

/**
 * Each byte becomes one character with a code of 0 to 255, the only range btoa takes; the last
 * piece may be shorter.
 */
export function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += PIECE) {
    text += String.fromCharCode(...bytes.subarray(at, at + PIECE));
  }
  return btoa(text);
}

export function fromBase64(encoded: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(atob(encoded), (character) => character.charCodeAt(0));
}
