interface Placed {
  readonly x: number;
  readonly y: number;
}

interface IndexEntry<T> {
  item: T;
  order: number;
}

/** Cell coordinates within this distance of zero share one exact integer as their key. */
const KEY_LIMIT = 32767;
const KEY_ORIGIN = 32768;
const KEY_ROW = 65536;

/** The places in the list that the running query has found; numbers alone sort many times faster than records. */
let found: Int32Array = new Int32Array(256);

/**
 * A uniform grid over positioned items. Positions are read when it is built or rebuilt, never later. The order
 * in which it reports items is the tie-break of targeting.
 */
export class SpatialIndex<T extends Placed> {
  readonly cellSize: number;
  readonly cells = new Map<number | string, IndexEntry<T>[]>();
  readonly entries: IndexEntry<T>[] = [];

  // The block of cells in use: a search never walks outside it, however large its radius.
  private left = Infinity;
  private right = -Infinity;
  private top = Infinity;
  private bottom = -Infinity;

  constructor(items: readonly T[], cellSize = 300) {
    this.cellSize = cellSize;
    this.rebuild(items);
  }

  rebuild(items: readonly T[]): void {
    const { cells, entries, cellSize } = this;
    for (const list of cells.values()) list.length = 0;
    this.left = this.top = Infinity;
    this.right = this.bottom = -Infinity;
    for (let order = 0; order < items.length; order++) {
      const item = items[order];
      let entry = entries[order];
      if (entry) {
        entry.item = item;
        entry.order = order;
      } else {
        entry = { item, order };
        entries.push(entry);
      }
      this.file(entry, Math.floor(item.x / cellSize), Math.floor(item.y / cellSize));
    }
    entries.length = items.length;
    for (const [key, list] of cells) if (list.length === 0) cells.delete(key);
  }

  /** The items of all cells that the square round the point touches, in the order of the building list. */
  query(x: number, y: number, radius: number): T[] {
    let count = 0;
    let sorted = true;
    const right = this.lastColumn(x + radius);
    const bottom = this.lastRow(y + radius);
    const top = this.firstRow(y - radius);
    for (let cx = this.firstColumn(x - radius); cx <= right; cx++) {
      for (let cy = top; cy <= bottom; cy++) {
        const list = this.cells.get(this.key(cx, cy));
        if (!list) continue;
        if (found.length < count + list.length) found = enlarge(found, count + list.length);
        if (count > 0 && list[0].order < found[count - 1]) sorted = false;
        for (let i = 0; i < list.length; i++) found[count++] = list[i].order;
      }
    }
    if (!sorted) found.subarray(0, count).sort();
    const items: T[] = [];
    for (let i = 0; i < count; i++) items.push(this.entries[found[i]].item);
    return items;
  }

  /** Hands over the same items as `query`, cell by cell and unsorted; `order` lets the caller break ties. */
  visit(x: number, y: number, radius: number, callback: (item: T, order: number) => void): void {
    const right = this.lastColumn(x + radius);
    const bottom = this.lastRow(y + radius);
    const top = this.firstRow(y - radius);
    for (let cx = this.firstColumn(x - radius); cx <= right; cx++) {
      for (let cy = top; cy <= bottom; cy++) {
        const list = this.cells.get(this.key(cx, cy));
        if (!list) continue;
        for (let i = 0; i < list.length; i++) {
          const entry = list[i];
          callback(entry.item, entry.order);
        }
      }
    }
  }

  some(x: number, y: number, radius: number, predicate: (item: T) => boolean): boolean {
    const right = this.lastColumn(x + radius);
    const bottom = this.lastRow(y + radius);
    const top = this.firstRow(y - radius);
    for (let cx = this.firstColumn(x - radius); cx <= right; cx++) {
      for (let cy = top; cy <= bottom; cy++) {
        const list = this.cells.get(this.key(cx, cy));
        if (!list) continue;
        for (let i = 0; i < list.length; i++) if (predicate(list[i].item)) return true;
      }
    }
    return false;
  }

  key(cx: number, cy: number): number | string {
    if (Math.abs(cx) <= KEY_LIMIT && Math.abs(cy) <= KEY_LIMIT) {
      return (cx + KEY_ORIGIN) * KEY_ROW + cy + KEY_ORIGIN;
    }
    return `${cx},${cy}`;
  }

  private file(entry: IndexEntry<T>, cx: number, cy: number): void {
    const key = this.key(cx, cy);
    const list = this.cells.get(key);
    if (list) list.push(entry);
    else this.cells.set(key, [entry]);
    if (cx < this.left) this.left = cx;
    if (cx > this.right) this.right = cx;
    if (cy < this.top) this.top = cy;
    if (cy > this.bottom) this.bottom = cy;
  }

  private firstColumn(x: number): number {
    return Math.max(this.left, Math.floor(x / this.cellSize));
  }

  private lastColumn(x: number): number {
    return Math.min(this.right, Math.floor(x / this.cellSize));
  }

  private firstRow(y: number): number {
    return Math.max(this.top, Math.floor(y / this.cellSize));
  }

  private lastRow(y: number): number {
    return Math.min(this.bottom, Math.floor(y / this.cellSize));
  }
}

function enlarge(list: Int32Array, length: number): Int32Array {
  const larger = new Int32Array(length * 2);
  larger.set(list);
  return larger;
}
