import { copyFileSync, readFileSync } from 'node:fs';
import { mkdir, open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { fieldsOf, listOf } from '../src/rules/outsideRecord';
import { Refusal } from './route';

/** What outlives the server: tables by name, all in one file. */
export interface KeptTables {
  table<Entry extends { id: string }>(name: string): Map<string, Entry>;
  /** Done when everything is on the disk as it stands now. Whoever is told of a change must not lose it again. */
  save(): Promise<void>;
}

type Content = Record<string, { id: string }[]>;

/**
 * Characters of the file. Each change writes them all anew, and holds up battles meanwhile. Whoever is in it already may
 * add to it until there are twice as many.
 */
const MOST_KEPT = 16e6;
/** ms. Of connections that arrive together Node takes in one in each turn of the event loop, and a writing holds it up. */
const GATHERING = 20;

/** Without a path the tables last as long as the server. */
export function openTables(path?: string): KeptTables {
  const stored = path ? readContent(path) : {};
  const tables = new Map<string, Map<string, { id: string }>>();
  let written = '';
  /** With what has been added since it was written. */
  let size = lengthOf(stored);
  let last = Promise.resolve();
  let next: Promise<void> | null = null;

  const grow = (characters: number, isNewcomer: boolean) => {
    const most = isNewcomer ? MOST_KEPT : 2 * MOST_KEPT;
    if (characters >= 0 && size + characters > most) throw new Refusal(507, '平台已存满，不能再添加');
    size += characters;
  };
  const write = async () => {
    next = null;
    const content = [...tables].map(([name, table]) => [name, [...table.values()]]);
    const text = JSON.stringify({ ...stored, ...Object.fromEntries(content) });
    size = text.length;
    if (!path || text === written) return;
    await replaceFile(path, text);
    written = text;
  };

  return {
    table<Entry extends { id: string }>(name: string) {
      const table = tables.get(name) ?? new Table(stored[name] ?? [], grow);
      tables.set(name, table);
      return table as Map<string, { id: string }> as Map<string, Entry>;
    },
    save() {
      // Whoever comes while the file is being written shares the next writing with all the others who wait.
      next ??= last.then(() => new Promise((resolve) => setTimeout(resolve, GATHERING))).then(write);
      last = next.catch(() => {});
      return next;
    },
  };
}

class Table extends Map<string, { id: string }> {
  constructor(
    entries: { id: string }[],
    private readonly grow: (characters: number, isNewcomer: boolean) => void,
  ) {
    super();
    for (const entry of entries) super.set(entry.id, entry);
  }

  override set(id: string, entry: { id: string }): this {
    const former = this.get(id);
    this.grow(lengthOf(entry) - lengthOf(former), !former);
    return super.set(id, entry);
  }
}

function lengthOf(value: object | undefined): number {
  return value ? JSON.stringify(value).length : 0;
}

/** What is damaged is left out: nobody is kept out of the game by it. In a copy of the file it may still be mended. */
function readContent(path: string): Content {
  const stored = parse(readText(path));
  const tables = Object.entries(fieldsOf(stored)).map(([name, entries]) => [
    name,
    listOf(entries).filter(hasId),
  ]);
  const content: Content = Object.fromEntries(tables);
  if (!isDeepStrictEqual(stored, content)) {
    const copy = `${path}.damaged-${Date.now()}`;
    copyFileSync(path, copy);
    console.error(
      `The accounts in ${path} are damaged. What can be read is used; the whole file is kept as ${copy}.`,
    );
  }
  return content;
}

/** Without a file nothing is stored yet. One that only can't be read holds accounts that must not be replaced. */
function readText(path: string): string {
  try {
    return readFileSync(path, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return '{}';
    throw new Error(`the accounts in ${path} can't be read: ${(error as Error).message}`);
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

function hasId(entry: unknown): entry is { id: string } {
  return typeof fieldsOf(entry).id === 'string';
}

/** A crash leaves the old file or the new one, never half of it. Only the owner may read it. */
async function replaceFile(path: string, text: string): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  const draft = `${path}.draft`;
  const file = await open(draft, 'w', 0o600);
  try {
    await file.writeFile(text);
    await file.sync();
  } finally {
    await file.close();
  }
  await rename(draft, path);
}
