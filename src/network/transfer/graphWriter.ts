/*
 * Writes a graph as a flat list of numbered nodes, where containers refer to each other by number.
 * `write` only hands out a number when it meets a container; its content is written later by the
 * loop in `encode`, so deep graphs need no recursion and circles come to an end. The limits are
 * checked along the way with counters in the shared writer, and what the format can't hold throws
 * instead of being dropped.
 */
import { byteLength } from '../wire/wireText';
import {
  checkKey,
  FORMAT,
  failure,
  type GraphOptions,
  type GraphRules,
  rulesOf,
  VERSION,
} from './graphFormat';

interface Writer {
  rules: GraphRules;
  /** By number, with their distances from the root. */
  containers: object[];
  /**
   * Grows in step with `containers`: the number of a container is its index in both.
   */
  depths: number[];
  numbers: Map<object, number>;
  edges: number;
  /** Bytes of the text so far, roughly: a graph that is too large is refused before its text is made. */
  size: number;
}

/** Writes any graph of plain data as one text, in which shared records stay shared. */
export function encode(value: unknown, options: GraphOptions): string {
  const rules = rulesOf(options);
  const writer: Writer = {
    rules,
    containers: [],
    depths: [],
    numbers: new Map(),
    edges: 0,
    size: 80,
  };
  // Must come before the loop: it gives the root's container number 0, from which the others are
  // found.
  const root = write(writer, value, 0);
  const nodes: unknown[] = [];
  // Nodes bring new containers along, which come after all that are known.
  for (let i = 0; i < writer.containers.length; i++) nodes.push(writeNode(writer, i));
  const text = JSON.stringify({ format: FORMAT, version: VERSION, root, nodes });
  // The size kept so far is only an estimate, so the finished text is measured once more.
  if (byteLength(text) > rules.bytes) throw failure('byte limit');
  return text;
}

function write(writer: Writer, value: unknown, depth: number): unknown {
  grow(writer, 12);
  switch (typeof value) {
    case 'boolean':
      return value;
    case 'string':
      if (value.length > writer.rules.string) throw failure('string limit');
      // Measured as JSON because escapes add to it: a single line break takes 4 bytes, two for the
      // quotes and two for \n.
      grow(writer, byteLength(JSON.stringify(value)));
      return value;
    case 'number':
      return writeNumber(value);
    case 'undefined':
      return ['u'];
    case 'object':
      return value === null ? null : ['r', numberOf(writer, value, depth)];
    default:
      throw failure('unsupported value');
  }
}

function grow(writer: Writer, bytes: number): void {
  writer.size += bytes;
  if (writer.size > writer.rules.bytes) throw failure('byte limit');
}

function writeNumber(value: number): unknown {
  if (Number.isNaN(value)) throw failure('NaN');
  if (value === Number.POSITIVE_INFINITY) return ['p'];
  if (value === Number.NEGATIVE_INFINITY) return ['n'];
  // JSON would write -0 as 0, and === can't tell them apart.
  return Object.is(value, -0) ? ['z'] : value;
}

function numberOf({ rules, containers, depths, numbers }: Writer, container: object, depth: number): number {
  const known = numbers.get(container);
  // A container met again keeps its number, which preserves sharing. Nodes are written in the
  // order they were found, so the first meeting is also the nearest to the root, and its depth
  // needn't be corrected later.
  if (known !== undefined) return known;
  if (depth > rules.depth) throw failure('depth limit');
  if (containers.length >= rules.nodes) throw failure('node limit');
  numbers.set(container, containers.length);
  depths.push(depth);
  return containers.push(container) - 1;
}

function writeNode(writer: Writer, number: number): [tag: string, rows: unknown[]] {
  const container = writer.containers[number];
  const inside = (value: unknown) => {
    countEdge(writer);
    return write(writer, value, writer.depths[number] + 1);
  };
  // Names alone are listed further on, so a symbol would get lost silently.
  if (Object.getOwnPropertySymbols(container).length > 0) throw failure('symbol field');
  if (Array.isArray(container)) return ['a', writeList(writer, container, inside)];
  if (container instanceof Map) {
    checkCollection(writer, container);
    // The key goes first, as the reader expects; each half is an edge.
    return ['m', Array.from(container, ([key, value]) => [inside(key), inside(value)])];
  }
  if (container instanceof Set) {
    checkCollection(writer, container);
    return ['s', Array.from(container, inside)];
  }
  const isPlain = Object.getPrototypeOf(container) === Object.prototype;
  // Instances of classes are refused, since only the two kinds of record with a tag could be
  // restored: 'o' for ordinary ones and 'd' for those without a prototype.
  if (!isPlain && Object.getPrototypeOf(container) !== null) throw failure('unsupported prototype');
  return [isPlain ? 'o' : 'd', writeRecord(writer, container, inside)];
}

function countEdge(writer: Writer): void {
  if (++writer.edges > writer.rules.edges) throw failure('edge limit');
}

type Inside = (value: unknown) => unknown;

function writeList(writer: Writer, list: readonly unknown[], inside: Inside): unknown[] {
  if (Object.getPrototypeOf(list) !== Array.prototype) throw failure('unsupported array prototype');
  // Comes before the list is walked: a list with few elements may still have a huge length, and
  // each gap would get a row.
  if (list.length > writer.rules.items) throw failure('array limit');
  // Indices come first and in order, then `length`, then whatever else there is.
  const names = Object.getOwnPropertyNames(list);
  if (names[names.length - 1] !== 'length') throw failure('array field');
  return Array.from({ length: list.length }, (_, i) => {
    // The descriptor tells a gap from an element that is undefined, and looking at it runs no
    // getter.
    const element = Object.getOwnPropertyDescriptor(list, i);
    if (!element) {
      // Gaps don't pass through `inside`, so they are counted here; the reader counts them as
      // edges too.
      countEdge(writer);
      grow(writer, 12);
      return ['h'];
    }
    if (!('value' in element)) throw failure('accessor');
    return inside(element.value);
  });
}

function checkCollection(
  { rules }: Writer,
  collection: ReadonlyMap<unknown, unknown> | ReadonlySet<unknown>,
): void {
  const isOwnKind = [Map.prototype, Set.prototype].includes(Object.getPrototypeOf(collection));
  if (!isOwnKind) throw failure('unsupported prototype');
  // Members set on a map or set itself have no place in its rows.
  if (Object.getOwnPropertyNames(collection).length > 0) throw failure('collection field');
  if (collection.size > rules.items) throw failure('collection limit');
}

function writeRecord(writer: Writer, record: object, inside: Inside): unknown[] {
  // Includes names that aren't enumerable, so that such a member is refused below and not left
  // out.
  const names = Object.getOwnPropertyNames(record);
  if (names.length > writer.rules.items) throw failure('record limit');
  return names.map((name) => {
    checkKey(writer.rules, name);
    const member = Object.getOwnPropertyDescriptor(record, name);
    if (!member?.enumerable || !('value' in member)) throw failure('non-data field');
    // For a member hp with the value 5 this adds 4 + 4 bytes, and `write` another 12.
    grow(writer, byteLength(JSON.stringify(name)) + 4);
    return [name, inside(member.value)];
  });
}
