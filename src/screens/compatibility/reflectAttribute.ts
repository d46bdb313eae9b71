/** Gives elements a property that is true exactly while they have the attribute of its name. */
export function reflectAttribute(prototype: HTMLElement, name: string): void {
  Object.defineProperty(prototype, name, {
    configurable: true,
    get(this: HTMLElement) {
      return this.hasAttribute(name);
    },
    set(this: HTMLElement, present: boolean) {
      if (present) this.setAttribute(name, '');
      else this.removeAttribute(name);
    },
  });
}
