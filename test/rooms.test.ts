import { readdirSync, readFileSync } from 'node:fs';
import { posix, resolve, sep } from 'node:path';
import { parseSync, Visitor } from 'vite';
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
  'direct/authority': [...PURE, 'network/wire', 'direct/*'],
  'direct/client': [...SHARED, 'network', 'direct/*', 'direct/authority'],
  lobby: [...SHARED, 'network', 'direct', 'profile/career'],
  platform: ['records', 'rules', 'page', 'network'],
  session: [...SHARED, 'view3d', 'sound', 'map', 'replay', 'screens', 'profile', 'network'],
  // The local server speaks with pages, and keeps what they keep.
  host: [
    ...PURE,
    'direct/*',
    'direct/authority',
    'network/wire',
    'network/closeCodes',
    'profile',
    'lobby/space/spaceRules',
    'platform/interestRecord',
  ],
};

// Hidden doors: a room reads in the window (`globalThis.X`) what another one has put there. It does so where the table
// above forbids the import, or where the other one runs in a script of its own, as direct play does and what tells the
// kind of device. Whatever else may be imported is imported. What the browser has in the window is no such door, nor
// what comes from outside the game: from the app or program around the page, or from files beside it.
const FROM_OUTSIDE =
  /^(OrvaneAndroid|OrvScreenHost|OrvNetworkHost|OrvRewardedAds|OrvTerminalReplay|OrvaneRiVoDefaults|OrvaneRiVo\w*Recordings)$/;

/** Which room puts it there, and reads it as it likes. */
const PUT_BY: Record<string, string> = {
  orvConfirmed: 'profile',
  orvHosting: 'session',
  orvRoomMode: 'page',
  OrvCareer: 'profile',
  OrvDirectGame: 'network',
  OrvLaunchNetwork: 'platform',
  OrvLegacyLobby: 'lobby',
  OrvLegacySpace: 'lobby',
  OrvSaveTerminalPreferences: 'platform',
  OrvaneRiVoMiniatures: 'view3d',
  OrvaneRiVoMobile: 'screens',
  OrvaneRiVoPersonal: 'profile',
  OrvaneRiVoPlatform: 'platform',
  OrvaneRiVoRenderOptions: 'page',
  OrvaneRiVoTelemetryEnabled: 'page',
};

/** What rooms read of others. Where one truly needs one more such door, open it here. */
const HIDDEN_DOORS: Record<string, string[]> = {
  rules: ['OrvaneRiVoMiniatures', 'OrvaneRiVoRenderOptions'],
  view: ['OrvaneRiVoMobile'],
  view3d: ['OrvaneRiVoMobile'],
  sound: ['OrvaneRiVoMobile'],
  map: ['OrvDirectGame', 'OrvaneRiVoMobile'],
  screens: ['OrvaneRiVoPlatform'],
  profile: ['OrvSaveTerminalPreferences', 'OrvaneRiVoPlatform'],
  network: ['OrvCareer', 'OrvLegacyLobby', 'OrvLegacySpace', 'OrvaneRiVoMobile', 'OrvaneRiVoPlatform'],
  'direct/client': [
    'orvConfirmed',
    'OrvDirectGame',
    'OrvLegacyLobby',
    'OrvaneRiVoPersonal',
    'OrvaneRiVoPlatform',
  ],
  lobby: ['orvHosting', 'OrvDirectGame', 'OrvaneRiVoPersonal', 'OrvaneRiVoPlatform'],
  platform: ['OrvDirectGame', 'OrvaneRiVoPersonal'],
  session: ['OrvDirectGame', 'OrvaneRiVoMobile', 'OrvaneRiVoPlatform'],
  host: ['orvRoomMode', 'OrvDirectGame'],
};

// These run in the page, in a worker and in Node alike, so they bring no package along.
const WITHOUT_PACKAGES = [...PURE, 'network/wire', 'network/drill', 'network/transfer', 'direct/authority'];

/** As the rooms call them: those of `src` begin with their room, those of the local server with `host`. */
const files = [...filesOf('src'), ...filesOf('host').map((file) => `host/${file}`)];

function filesOf(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll(sep, '/'))
    .filter((file) => /\.[jt]s$/.test(file) && !file.endsWith('.test.ts'));
}

test('every file imports only what its room may import', () => {
  const forbidden = files.flatMap((file) =>
    importsOf(file)
      .filter((wanted) => !mayImport(file, wanted))
      .map(({ target }) => `${file} imports ${target}`),
  );
  expect(forbidden).toEqual([]);
});

test('a room reads of another one in the window only what is listed', () => {
  const found = new Set<string>();
  for (const file of files) {
    const room = roomOf(file);
    for (const name of windowReadsOf(file)) {
      if (!FROM_OUTSIDE.test(name) && PUT_BY[name] !== room) found.add(`${room} reads ${name}`);
    }
  }
  const listed = Object.entries(HIDDEN_DOORS).flatMap(([room, names]) =>
    names.map((name) => `${room} reads ${name}`),
  );
  expect([...found].sort()).toEqual(listed.sort());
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
  const source = sourceOf(file);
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
    target: name.startsWith('.') ? posix.join(posix.dirname(file), name).replace(/^src\//, '') : name,
    isPackage: !name.startsWith('.'),
    atLoad,
  }));
}

/** Its names begin like the game's. They are found however the file comes by the window: `const page = globalThis`. */
function windowReadsOf(file: string): string[] {
  const names: string[] = [];
  const written = new Set<unknown>();
  new Visitor({
    AssignmentExpression: ({ left }) => void written.add(left),
    MemberExpression(node) {
      if (node.property.type === 'Identifier' && !written.has(node)) names.push(node.property.name);
    },
    ObjectPattern({ properties }) {
      for (const property of properties) {
        if (property.type === 'Property' && property.key.type === 'Identifier') names.push(property.key.name);
      }
    },
  }).visit(parseSync(file, sourceOf(file)).program);
  return names.filter((name) => /^orv/i.test(name));
}

function sourceOf(file: string): string {
  return readFileSync(resolve(file.startsWith('host/') ? '.' : 'src', file), 'utf8');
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

/** "direct/*" holds the files that stand directly in `direct`, and none of its folders. A door can be a single file. */
function isIn(path: string, folder: string): boolean {
  return folder.endsWith('/*')
    ? posix.dirname(path) === posix.dirname(folder)
    : path === folder || path.startsWith(`${folder}/`);
}
