/** Pieces in which compressed bytes are read: a browser inflates a whole one before anybody can look at the result. */
const PIECE = 4096;

/** Without a blob, whose bytes would go by way of another process: that takes longer than to compress them. */
export async function deflate(data: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const { readable, writable } = new CompressionStream('deflate');
  const [buffer] = await Promise.all([
    new Response(readable).arrayBuffer(),
    write(writable.getWriter(), data),
  ]);
  return new Uint8Array(buffer);
}

/** Answers exactly `size` bytes. A megabyte from a stranger can hold a gigabyte, so whatever goes on after them ends it. */
export async function inflate(data: Uint8Array<ArrayBuffer>, size: number): Promise<Uint8Array<ArrayBuffer>> {
  const { readable, writable } = new DecompressionStream('deflate');
  const reader = readable.getReader();
  const writer = writable.getWriter();
  const result = new Uint8Array(size);
  let length = 0;
  const writing = write(writer, data);
  // Whatever is wrong with the bytes also shows to the reader.
  writing.catch(() => {});
  try {
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      if (length + part.value.length > size) throw new Error('Direct codec inflated size mismatch');
      result.set(part.value, length);
      length += part.value.length;
    }
    await writing;
    if (length !== size) throw new Error('Direct codec inflated size mismatch');
    return result;
  } catch (error) {
    writer.abort(error).catch(() => {});
    reader.cancel(error).catch(() => {});
    throw error;
  }
}

async function write(
  writer: WritableStreamDefaultWriter<BufferSource>,
  data: Uint8Array<ArrayBuffer>,
): Promise<void> {
  for (let start = 0; start < data.length; start += PIECE) {
    await writer.ready;
    await writer.write(data.subarray(start, start + PIECE));
  }
  await writer.close();
}
