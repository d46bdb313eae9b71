/// <reference types="vite/client" />
// `npm run bench` runs every `*.bench.ts` beside this file; `npm run bench -- NAME` those whose name holds NAME.
// Such a file exports a function `bench` that prepares its subject and calls `measure`.

const benches = import.meta.glob<{ bench: () => void | Promise<void> }>('./*.bench.ts');
const wanted = process.argv[2] ?? '';
const chosen = Object.entries(benches).filter(([file]) => file.includes(wanted));

if (chosen.length === 0) console.log(wanted ? `No benchmark is named ${wanted}` : 'No benchmark yet');
for (const [file, load] of chosen) {
  console.log(`\n${file.slice(2, -'.bench.ts'.length)}`);
  const { bench } = await load();
  await bench();
}
