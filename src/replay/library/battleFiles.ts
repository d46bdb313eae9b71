import { type BattleFile, MAX_FILE } from '../recordingTypes';

/** Written chunk by chunk: a long battle is more than one text can hold. */
export function writeBattleFile({ chunks, ...rest }: BattleFile): Blob {
  const pieces = chunks.map((chunk, i) => `${i === 0 ? '' : ','}${JSON.stringify(chunk)}`);
  const head = JSON.stringify(rest).slice(0, -1);
  return new Blob([`${head},"chunks":[`, ...pieces, ']}'], { type: 'application/json' });
}

/** Earlier versions wrote files by gzip. What is no JSON text is no battle file either, and answers null. */
export async function readBattleFile(file: Blob, most = MAX_FILE): Promise<unknown> {
  try {
    const text = file.size <= most && (await isPressed(file)) ? await unpressed(file, most) : file;
    if (text.size <= most) return JSON.parse(await text.text());
  } catch {
    return null;
  }
  throw new Error('战局文件不能超过512MB');
}

async function isPressed(file: Blob): Promise<boolean> {
  const [first, second] = new Uint8Array(await file.slice(0, 2).arrayBuffer());
  return first === 0x1f && second === 0x8b;
}

/** Stops beyond `most` bytes: a small file may hold far more than a device has room for. */
async function unpressed(file: Blob, most: number): Promise<Blob> {
  const reader = file.stream().pipeThrough(new DecompressionStream('gzip')).getReader();
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  let bytes = 0;
  while (bytes <= most) {
    const { done, value } = await reader.read();
    if (done) return new Blob(pieces);
    bytes += value.length;
    pieces.push(value);
  }
  await reader.cancel();
  return new Blob(pieces);
}
