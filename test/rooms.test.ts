import { readdirSync, readFileSync } from 'node:fs';
import { posix, resolve, sep } from 'node:path';
import { parseSync } from 'vite';
import { expect, test } from 'vitest';

// Which rooms the files of a room may import besides their own. The most exact name counts: `profile/loadout` has
// doors of its own, because a battle imports it. Where a room truly needs one more door, open it here.
const DOORS: Record<string, string[]> = {
  rules: [],
  ai: ['rules'],
  battle: ['rules', 'ai', 'profile/loadout', 'network/model', 'map/markers'],
  'profile/loadout': ['rules'],
  'network/model': ['rules', 'battle', 'network/wire'],
  'network/wire': ['rules', 'battle'],
  'map/markers': ['rules'],
  profile: ['rules'],
  replay: ['rules', 'battle', 'page'],
  map: ['rules', 'battle', 'page'],
  view3d: ['rules', 'ai/flyovers'],
  sound: ['rules', 'ai/flyovers'],
  screens: ['rules', 'battle', 'map/art'],
  page: [
    'rules',
    'ai',
    'battle',
    'replay',
    'map',
    'view3d',
    'sound',
    'screens',
    'profile',
    'network',
    'direct',
  ],
  network: ['rules', 'battle'],
  direct: ['battle', 'network'],
  lobby: ['network', 'direct'],
  platform: ['network', 'direct'],
};

// These run in the page, in a worker and in Node alike, so they bring no package along.
const PURE = ['rules', 'battle', 'ai', 'profile/loadout', 'network/model', 'network/wire', 'map/markers'];

const SOURCE = resolve('src');

test('every file imports only what its room may import', () => {
  const files = readdirSync(SOURCE, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll(sep, '/'))
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'));
  const forbidden = files.flatMap((file) =>
    importsOf(file)
      .filter((wanted) => !mayImport(file, wanted))
      .map(({ target }) => `${file} imports ${target}`),
  );
  expect(forbidden).toEqual([]);
});

interface Import {
  /** A path under `src`, or the name of a package. */
  target: string;
  isPackage: boolean;
  typeOnly: boolean;
}

function importsOf(file: string): Import[] {
  const source = readFileSync(resolve(SOURCE, file), 'utf8');
  const { staticImports, staticExports, dynamicImports } = parseSync(file, source).module;
  const statements = [
    ...staticImports.map(({ moduleRequest, entries }) => ({ name: moduleRequest.value, entries })),
    ...staticExports.flatMap(({ entries }) =>
      entries.flatMap((entry) =>
        entry.moduleRequest ? { name: entry.moduleRequest.value, entries: [entry] } : [],
      ),
    ),
    ...dynamicImports.map(({ moduleRequest: { start, end } }) => ({
      name: source.slice(start + 1, end - 1),
      entries: [],
    })),
  ];
  return statements.map(({ name, entries }) => ({
    target: name.startsWith('.') ? posix.join(posix.dirname(file), name) : name,
    isPackage: !name.startsWith('.'),
    typeOnly: entries.length > 0 && entries.every(({ isType }) => isType),
  }));
}

function mayImport(file: string, { target, isPackage, typeOnly }: Import): boolean {
  const room = roomOf(file);
  if (isPackage) return !PURE.includes(room);
  // The vocabulary of a battle is everybody's.
  const doors = typeOnly ? [...DOORS[room], 'battle/state', 'battle/events'] : DOORS[room];
  return [room, ...doors].some((door) => isIn(target, door));
}

function roomOf(file: string): string {
  const rooms = Object.keys(DOORS).filter((room) => isIn(file, room));
  if (rooms.length === 0) throw new Error(`${file} stands in no room: add its folder to the table of doors`);
  return rooms.reduce((exact, room) => (room.length > exact.length ? room : exact));
}

function isIn(path: string, folder: string): boolean {
  return path.startsWith(`${folder}/`);
}
