/** What is made once and shared: geometries or textures by what they follow from. */
export type ModelStore<Made extends { dispose(): void }> = Map<string, Made>;

export function shared<Made extends { dispose(): void }>(
  store: ModelStore<Made>,
  key: string,
  make: () => Made,
): Made {
  let made = store.get(key);
  if (!made) {
    made = make();
    store.set(key, made);
  }
  return made;
}

export function releaseAll(store: ModelStore<{ dispose(): void }>): void {
  for (const made of store.values()) made.dispose();
  store.clear();
}
