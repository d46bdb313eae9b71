/** Names a device or a receipt: four random numbers in hexadecimal. */
export function randomId(): string {
  // A page that isn't served securely may lack the source that can't be guessed.
  const source: Pick<Crypto, 'getRandomValues'> | undefined = globalThis.crypto;
  if (!source?.getRandomValues) return `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`;
  return Array.from(source.getRandomValues(new Uint32Array(4)), (part) => part.toString(16)).join('-');
}
