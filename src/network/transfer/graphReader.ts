/*
 * Turns a text back into a graph of lists, records, maps and sets, in which shared and circular
 * references are restored. The text is checked for size and nesting before it is parsed; then an
 * empty container is made for each node, and only after that are they filled, so a reference may
 * point to a node that comes later. References are noted as links along the way, and a last walk
 * over these from the root refuses nodes that are too deep or not reached. Anything unexpected
 * throws, so a caller never gets half a graph.
 */
import { isWhole } from '../../rules/outsideRecord';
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

/** A good text has 6. */
const MOST_NESTING = 12;

type Container = unknown[] | Record<string, unknown> | Map<unknown, unknown> | Set<unknown>;

interface Reader {
  rules: GraphRules;
  containers: Container[];
  /** By node, the nodes that it holds. */
  links: number[][];
  /**
   * Counted over all nodes together, not for each one.
   */
  edges: number;
}

/** The graph that a text was made of. Nothing is built that the limits don't allow. */
export function decode(text: string, options: GraphOptions): unknown {
  const rules = rulesOf(options);
  const { root, nodes } = parse(text, rules);
  if (nodes.length > rules.nodes) throw failure('node limit');
  const containers = nodes.map((node) => emptyContainer(node, rules));
  const reader: Reader = { rules, containers, links: nodes.map(() => []), edges: 0 };
  for (let i = 0; i < nodes.length; i++) fill(reader, nodes[i] as Node, i);
  // The root is no entry of a node, so its link is kept apart and begins the walk. A root that is
  // a plain value leaves this empty, and then there may be no nodes at all.
  const first: number[] = [];
  const value = readValue(reader, root, first);
  checkReach(reader, first);
  return value;
}

function parse(text: string, { bytes }: GraphRules): { root: unknown; nodes: unknown[] } {
  // UTF-8 needs at least one byte for each unit of `length`, so a text that is too long can be
  // refused before its bytes are counted.
  if (typeof text !== 'string' || text.length > bytes || byteLength(text) > bytes)
    throw failure('byte limit');
  checkNesting(text);
  let graph: Record<string, unknown> | null;
  try {
    graph = JSON.parse(text);
  } catch {
    throw failure('invalid JSON');
  }
  // Anything but a record gives no names and fails below. Sorting lets the members come in any
  // order, while an additional one is refused.
  const names = typeof graph === 'object' && graph && !Array.isArray(graph) ? Object.keys(graph) : [];
  if (names.sort().join() !== 'format,nodes,root,version') throw failure('header');
  const { format, version, root, nodes } = graph ?? {};
  if (format !== FORMAT || version !== VERSION || !Array.isArray(nodes)) throw failure('header');
  return { root, nodes };
}

/** The parser would follow any nesting. */
function checkNesting(text: string): void {
  let level = 0;
  let quoted = false;
  for (let i = 0; i < text.length; i++) {
    const character = text[i];
    if (quoted) {
      // Skips the escaped character, so that the quote in \" doesn't end the text and let brackets
      // inside it count.
      if (character === '\\') i++;
      else if (character === '"') quoted = false;
    } else if (character === '"') quoted = true;
    else if (character === '[' || character === '{') {
      // A good text gets to 6 with the graph, its nodes, one node, the rows, an entry and a
      // reference in it.
      if (++level > MOST_NESTING) throw failure('JSON nesting limit');
    } else if (character === ']' || character === '}') level--;
  }
}

type Node = [tag: string, rows: unknown[]];

function emptyContainer(node: unknown, { items }: GraphRules): Container {
  const isNode =
    Array.isArray(node) && node.length === 2 && Array.isArray(node[1]) && node[1].length <= items;
  if (!isNode) throw failure('node');
  const [tag, rows] = node as Node;
  switch (tag) {
    case 'a':
      // The length is set here because gaps are never assigned: a list that ends with one would
      // come out too short.
      return new Array(rows.length);
    case 'o':
      return {};
    case 'd':
      return Object.create(null);
    case 'm':
      return new Map();
    case 's':
      return new Set();
    default:
      throw failure('node type');
  }
}

function fill(reader: Reader, [, rows]: Node, number: number): void {
  const container = reader.containers[number];
  const inside = (value: unknown) => {
    if (++reader.edges > reader.rules.edges) throw failure('edge limit');
    return readValue(reader, value, reader.links[number]);
  };
  if (Array.isArray(container)) fillList(container, rows, inside);
  else if (container instanceof Set) fillSet(container, rows, inside);
  else if (container instanceof Map) fillMap(container, rows, inside);
  else fillRecord(container, rows, inside, reader.rules);
}

type Inside = (value: unknown) => unknown;

function fillList(list: unknown[], rows: readonly unknown[], inside: Inside): void {
  rows.forEach((row, i) => {
    // Only lists know this tag; elsewhere `readValue` refuses it. The list 1, ['h'], 3 gets no
    // index 1 at all, whereas ['u'] would put undefined there.
    const isGap = Array.isArray(row) && row.length === 1 && row[0] === 'h';
    // A gap counts like a value.
    const value = inside(isGap ? null : row);
    if (!isGap) list[i] = value;
  });
}

function fillSet(set: Set<unknown>, rows: readonly unknown[], inside: Inside): void {
  for (const row of rows) {
    const value = inside(row);
    // Sets take 0 and -0 for the same value, so 0 beside ['z'] is a duplicate. Containers are
    // compared by identity, so two references to one node are too.
    if (set.has(value)) throw failure('duplicate set entry');
    set.add(value);
  }
}

function fillMap(map: Map<unknown, unknown>, rows: readonly unknown[], inside: Inside): void {
  for (const row of rows) {
    const [packedKey, value] = entryOf(row);
    // Keys may be containers as well, so both halves are read as values and an entry counts as two
    // edges; a record's member counts as one.
    const key = inside(packedKey);
    if (map.has(key)) throw failure('duplicate key');
    map.set(key, inside(value));
  }
}

function fillRecord(
  record: Record<string, unknown>,
  rows: readonly unknown[],
  inside: Inside,
  rules: GraphRules,
): void {
  for (const row of rows) {
    const [key, value] = entryOf(row);
    // Comes before the assignment: setting `__proto__` on an ordinary record would change its
    // prototype instead of adding a member.
    checkKey(rules, key);
    if (Object.hasOwn(record, key)) throw failure('duplicate key');
    record[key] = inside(value);
  }
}

function entryOf(row: unknown): unknown[] {
  if (!Array.isArray(row) || row.length !== 2) throw failure('entry');
  return row;
}

const SCALARS: ReadonlyMap<unknown, unknown> = new Map<string, unknown>([
  ['u', undefined],
  ['z', -0],
  ['p', Number.POSITIVE_INFINITY],
  ['n', Number.NEGATIVE_INFINITY],
]);

function readValue({ rules, containers }: Reader, value: unknown, links: number[]): unknown {
  if (value === null || typeof value === 'boolean') return value;
  if (typeof value === 'number') {
    // JSON has no infinity, but a number like 1e999 is parsed as one.
    if (!Number.isFinite(value)) throw failure('nonfinite number');
    return value;
  }
  if (typeof value === 'string') {
    if (value.length > rules.string) throw failure('string limit');
    return value;
  }
  if (!Array.isArray(value)) throw failure('scalar');
  const [tag, number] = value;
  if (value.length === 2 && tag === 'r' && isWhole(number, 0, containers.length - 1)) {
    links.push(number);
    return containers[number];
  }
  if (value.length !== 1) throw failure('reference');
  // Asks with `has` because the value for 'u' is itself undefined.
  if (!SCALARS.has(tag)) throw failure('scalar tag');
  return SCALARS.get(tag);
}

/** Every node must hang on the root, and not too far from it. */
function checkReach({ rules, containers, links }: Reader, first: readonly number[]): void {
  // Goes level by level, so a node counts with its shortest distance: with a limit of 2, distances
  // 0, 1 and 2 pass and 3 fails. Nodes already reached are skipped, which also ends circles.
  const reached = new Set(first);
  let level = [...first];
  for (let depth = 0; level.length > 0; depth++) {
    if (depth > rules.depth) throw failure('depth limit');
    const next: number[] = [];
    for (const number of level) {
      for (const linked of links[number]) {
        if (reached.has(linked)) continue;
        reached.add(linked);
        next.push(linked);
      }
    }
    level = next;
  }
  if (reached.size !== containers.length) throw failure('unreachable node');
}
