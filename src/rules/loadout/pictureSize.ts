interface Size {
  width: number;
  height: number;
}

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
/** Character → its six bits. Lobbies read hundreds of pictures at a time. */
const BITS = new Uint8Array(128);
for (let bits = 0; bits < ALPHABET.length; bits += 1) BITS[ALPHABET.charCodeAt(bits)] = bits;

/** Parts of a JPEG that hold its size; those between them define tables. */
const isFrame = (marker: number) => marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
/** Stands before a marker as often as somebody likes. */
const FILL = 0xff;
/** All others stand alone: whoever reads a length behind them can be led past the size that counts. */
const hasLength = (marker: number) => marker >= 0xc0 && !(marker >= 0xd0 && marker <= 0xd9);

/** By these browsers know a picture, also one of a kind that nobody here can read. */
const MARKS: readonly [at: number, mark: string][] = [
  [0, '\x89PNG'],
  [0, '\xff'],
  [8, 'WEBP'],
  [0, 'GIF'],
  [0, 'BM'],
  [0, '\0\0\x01\0'],
  [0, '\0\0\x02\0'],
  [0, '\0\0\0\x0c'],
  [4, 'ftyp'],
  [0, 'II*'],
  [0, 'MM\0'],
];
/** Bytes of the shortest picture that anybody can draw. */
const SHORTEST = 24;

/**
 * How large a picture says it is, in pixels: endless when that can't be read, and nothing for what is no picture.
 * Browsers go by what stands in it, not by the type that its address names, so this does too.
 */
export function pictureSize(base64: string): Size | null {
  const bytes = bytesOf(base64);
  const starts = (text: string, at = 0) =>
    [...text].every((letter, i) => bytes[at + i] === letter.charCodeAt(0));
  const size = readSize(bytes, starts);
  if (size?.width && size.height) return size;
  const isPicture = bytes.length >= SHORTEST && MARKS.some(([at, mark]) => starts(mark, at));
  return isPicture ? { width: Number.POSITIVE_INFINITY, height: Number.POSITIVE_INFINITY } : null;
}

/** Of a PNG, JPEG or WebP. */
function readSize(bytes: Uint8Array, starts: (text: string, at?: number) => boolean): Size | null {
  if (starts('\x89PNG\r\n\x1a\n') && starts('IHDR', 12)) return sizeAt(bytes, 16, bigEndian(4));
  if (starts('RIFF') && starts('WEBP', 8)) return webpSize(bytes, starts);
  return starts('\xff\xd8') ? jpegSize(bytes) : null;
}

function webpSize(bytes: Uint8Array, starts: (text: string, at: number) => boolean): Size | null {
  if (starts('VP8X', 12)) {
    const size = sizeAt(bytes, 24, littleEndian(3));
    return size && { width: size.width + 1, height: size.height + 1 };
  }
  if (starts('VP8L', 12) && bytes.length >= 25) {
    const bits = littleEndian(4).read(bytes, 21);
    return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
  }
  if (!starts('VP8 ', 12)) return null;
  const size = sizeAt(bytes, 26, littleEndian(2));
  return size && { width: size.width & 0x3fff, height: size.height & 0x3fff };
}

function jpegSize(bytes: Uint8Array): Size | null {
  const number = bigEndian(2);
  let at = 2;
  while (at + 9 <= bytes.length && bytes[at] === 0xff) {
    const marker = bytes[at + 1];
    if (marker === FILL) {
      at += 1;
      continue;
    }
    // Here the height comes first.
    if (isFrame(marker)) return { height: number.read(bytes, at + 5), width: number.read(bytes, at + 7) };
    if (!hasLength(marker)) return null;
    at += 2 + number.read(bytes, at + 2);
  }
  return null;
}

interface NumberForm {
  length: number;
  read(bytes: Uint8Array, at: number): number;
}

function bigEndian(length: number): NumberForm {
  return {
    length,
    read: (bytes, at) => bytes.slice(at, at + length).reduce((sum, byte) => sum * 256 + byte, 0),
  };
}

function littleEndian(length: number): NumberForm {
  return {
    length,
    read: (bytes, at) => bytes.slice(at, at + length).reduceRight((sum, byte) => sum * 256 + byte, 0),
  };
}

function sizeAt(bytes: Uint8Array, at: number, number: NumberForm): Size | null {
  if (bytes.length < at + 2 * number.length) return null;
  return { width: number.read(bytes, at), height: number.read(bytes, at + number.length) };
}

/** `atob` belongs to the page. */
function bytesOf(base64: string): Uint8Array {
  const digits = base64.replace(/=+$/, '');
  const bytes = new Uint8Array(Math.floor((digits.length * 3) / 4));
  let bits = 0;
  for (let i = 0, at = 0; i < digits.length; i += 1) {
    bits = ((bits << 6) | BITS[digits.charCodeAt(i)]) & 0xffffff;
    if (i % 4 !== 0) bytes[at++] = (bits >> (6 - 2 * (i % 4))) & 0xff;
  }
  return bytes;
}
