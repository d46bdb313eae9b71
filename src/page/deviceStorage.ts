/** Where texts are kept: on this device, or in a test. */
export type TextStorage = Pick<Storage, 'getItem' | 'setItem'>;

/**
 * The storage of this device. A browser may refuse it altogether, or be out of room: then reading finds
 * nothing, and writing fails like any other write.
 */
export const deviceStorage: TextStorage & Pick<Storage, 'removeItem'> = {
  getItem(key) {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },
  setItem: (key, text) => localStorage.setItem(key, text),
  removeItem: (key) => localStorage.removeItem(key),
};
