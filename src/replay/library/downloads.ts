import type { BattleFile } from '../recordingTypes';

/** Time for the browser to take the data over. */
const KEPT_MS = 1000;

export function download(data: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(data);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), KEPT_MS);
}

/** Written chunk by chunk: a long battle is more than one text can hold. */
export function battleFileBlob({ chunks, ...rest }: BattleFile): Blob {
  const pieces = chunks.map((chunk, i) => `${i === 0 ? '' : ','}${JSON.stringify(chunk)}`);
  const head = JSON.stringify(rest).slice(0, -1);
  return new Blob([`${head},"chunks":[`, ...pieces, ']}'], { type: 'application/json' });
}
