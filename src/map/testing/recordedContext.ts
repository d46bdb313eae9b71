/** A drawing context for tests without a browser: it shows nothing and remembers what it was told. */
export interface RecordedContext {
  context: CanvasRenderingContext2D;
  /** The arguments of each call of an operation, and each value that a property was given. */
  of(name: string): unknown[][];
  forget(): void;
}

export function recordedContext(width = 1280, height = 800): RecordedContext {
  const log: { name: string; values: unknown[] }[] = [];
  const properties: Record<string, unknown> = { canvas: { width, height }, globalAlpha: 1 };
  const context = new Proxy(properties, {
    get: (_, name: string) =>
      name in properties
        ? properties[name]
        : (...values: unknown[]) => {
            log.push({ name, values });
            return { addColorStop() {} };
          },
    set: (_, name: string, value) => {
      properties[name] = value;
      log.push({ name, values: [value] });
      return true;
    },
  });
  return {
    context: context as unknown as CanvasRenderingContext2D,
    of: (name) => log.filter((entry) => entry.name === name).map((entry) => entry.values),
    forget: () => {
      log.length = 0;
    },
  };
}
