import { readFileSync, renameSync } from 'node:fs';
import { mkdir, open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';

/** What outlives the server: tables by name, all in one file. */
export interface KeptTables {
  table<Entry extends { id: string }>(name: string): Map<string, Entry>;
  /** Done when everything is on the disk as it stands now. Whoever is told of a change must not lose it again. */
  save(): Promise<void>;
}

type Content = Record<string, { id: string }[]>;

/** Without a path the tables last as long as the server. */
export function openTables(path?: string): KeptTables {
  const stored = path ? readContent(path) : {};
  const tables = new Map<string, Map<string, { id: string }>>();
  let written = '';
  let writing = Promise.resolve();

  const write = async () => {
    const content = [...tables].map(([name, table]) => [name, [...table.values()]]);
    const text = JSON.stringify({ ...stored, ...Object.fromEntries(content) });
    if (!path || text === written) return;
    await replaceFile(path, text);
    written = text;
  };

  return {
    table<Entry extends { id: string }>(name: string) {
      const table = tables.get(name) ?? new Map((stored[name] ?? []).map((entry) => [entry.id, entry]));
      tables.set(name, table);
      return table as Map<string, Entry>;
    },
    save() {
      const saved = writing.then(write);
      writing = saved.catch(() => {});
      return saved;
    },
  };
}

/** A file that can't be read is put aside: nobody is kept out of the game by it, and it may still be mended. */
function readContent(path: string): Content {
  try {
    const content: unknown = JSON.parse(readFileSync(path, 'utf8'));
    if (typeof content === 'object' && content !== null) return content as Content;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {};
  }
  const aside = `${path}.unreadable-${Date.now()}`;
  renameSync(path, aside);
  console.error(`The accounts in ${path} can't be read. The file is now ${aside}, and a new one begins.`);
  return {};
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
