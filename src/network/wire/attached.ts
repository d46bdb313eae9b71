/**
 * What was worked out for a record that lives for a frame or two, kept on the record itself, where neither copies nor
 * texts take it along. A weak map would say the same, but what it holds outlives its records until the whole memory is
 * cleaned up: in a battle of six players half a megabyte in each second, and pauses that everybody feels.
 */
export class Attached<Owner extends object, Value> {
  private readonly key = Symbol();

  get(owner: Owner): Value | undefined {
    return (owner as Record<symbol, Value | undefined>)[this.key];
  }

  set(owner: Owner, value: Value | undefined): void {
    Object.defineProperty(owner, this.key, { value, writable: true, configurable: true });
  }
}
