import { readdirSync, readFileSync } from 'node:fs';
import { posix, resolve, sep } from 'node:path';
import { parseSync } from 'vite';
import { expect, test } from 'vitest';

// Which rooms the files of a room may import besides their own: only rooms below it. The most exact name counts:
// `network/wire` has doors of its own, because workers import it. Where a room truly needs one more door, open it here.
const PURE = ['records', 'rules', 'ai', 'battle'];
const SHARED = [...PURE, 'view', 'page'];
const DOORS: Record<string, string[]> = {
  records: [],
  rules: ['records'],
  ai: ['records', 'rules'],
  battle: ['records', 'rules', 'ai'],
  view: PURE,
  page: [...PURE, 'view'],
  view3d: SHARED,
  sound: SHARED,
  map: SHARED,
  replay: SHARED,
  screens: [...SHARED, 'map/art'],
  profile: SHARED,
  network: SHARED,
  'network/wire': PURE,
  'network/drill': PURE,
  // Both are measured and written as bytes.
  'network/transfer': [...PURE, 'network/wire'],
  'direct/*': [...PURE, 'network/wire'],
  'direct/authority': [...PURE, 'network/wire', 'network/transfer', 'direct/*'],
  'direct/client': [...SHARED, 'network', 'direct/*', 'direct/authority'],
  lobby: [...SHARED, 'network', 'direct', 'profile/career'],
  platform: [...SHARED, 'network', 'direct', 'profile/career'],
  session: [...SHARED, 'view3d', 'sound', 'map', 'replay', 'screens', 'profile', 'network', 'direct'],
};

// These run in the page, in a worker and in Node alike, so they bring no package along.
const WITHOUT_PACKAGES = [...PURE, 'network/wire', 'network/drill', 'network/transfer', 'direct/authority'];

const SOURCE = resolve('src');

const files = readdirSync(SOURCE, { recursive: true, encoding: 'utf8' })
  .map((file) => file.replaceAll(sep, '/'))
  .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'));

test('every file imports only what its room may import', () => {
  const forbidden = files.flatMap((file) =>
    importsOf(file)
      .filter((wanted) => !mayImport(file, wanted))
      .map(({ target }) => `${file} imports ${target}`),
  );
  expect(forbidden).toEqual([]);
});

test('files load one after the other: none needs itself by way of its imports', () => {
  const needs = new Map<string, string[]>();
  for (const file of files) {
    const needed = importsOf(file).filter(({ isPackage, atLoad }) => atLoad && !isPackage);
    needs.set(
      file.slice(0, -'.ts'.length),
      needed.map(({ target }) => target),
    );
  }
  expect(findCircles(needs)).toEqual([]);
});

function findCircles(needs: ReadonlyMap<string, readonly string[]>): string[] {
  const circles: string[] = [];
  const way: string[] = [];
  const done = new Set<string>();
  const follow = (file: string) => {
    if (done.has(file)) return;
    if (way.includes(file)) {
      circles.push([...way.slice(way.indexOf(file)), file].join(' → '));
      return;
    }
    way.push(file);
    for (const needed of needs.get(file) ?? []) follow(needed);
    way.pop();
    done.add(file);
  };
  for (const file of needs.keys()) follow(file);
  return circles;
}

interface Import {
  /** A path under `src`, or the name of a package. */
  target: string;
  isPackage: boolean;
  /** Types are gone by then, and what is imported on demand comes later. */
  atLoad: boolean;
}

function importsOf(file: string): Import[] {
  const source = readFileSync(resolve(SOURCE, file), 'utf8');
  const { staticImports, staticExports, dynamicImports } = parseSync(file, source).module;
  const statements = [
    ...staticImports.map(({ moduleRequest, entries }) => ({
      name: moduleRequest.value,
      atLoad: entries.length === 0 || entries.some(({ isType }) => !isType),
    })),
    ...staticExports.flatMap(({ entries }) =>
      entries.flatMap(({ moduleRequest, isType }) =>
        moduleRequest ? { name: moduleRequest.value, atLoad: !isType } : [],
      ),
    ),
    ...dynamicImports.map(({ moduleRequest: { start, end } }) => ({
      name: source.slice(start + 1, end - 1),
      atLoad: false,
    })),
  ];
  return statements.map(({ name, atLoad }) => ({
    target: name.startsWith('.') ? posix.join(posix.dirname(file), name) : name,
    isPackage: !name.startsWith('.'),
    atLoad,
  }));
}

function mayImport(file: string, { target, isPackage }: Import): boolean {
  const room = roomOf(file);
  if (isPackage) return !WITHOUT_PACKAGES.includes(room);
  return [room, ...DOORS[room]].some((door) => isIn(target, door));
}

function roomOf(file: string): string {
  const rooms = Object.keys(DOORS).filter((room) => isIn(file, room));
  if (rooms.length === 0) throw new Error(`${file} stands in no room: add its folder to the table of doors`);
  return rooms.reduce((exact, room) => (room.length > exact.length ? room : exact));
}

/** "direct/*" holds the files that stand directly in `direct`, and none of its folders. */
function isIn(path: string, folder: string): boolean {
  return folder.endsWith('/*')
    ? posix.dirname(path) === posix.dirname(folder)
    : path.startsWith(`${folder}/`);
}
