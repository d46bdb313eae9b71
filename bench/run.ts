/// <reference types="vite/client" />
// `npm run bench` runs every `*.bench.ts` beside this file; `npm run bench -- NAME` those whose name holds NAME.
// Such a file exports a function `bench` that prepares its subject and calls `measure`. All together take less than
// two minutes; one that has no place in them also exports `long`, and then only runs by its name.

interface Benchmark {
  bench: () => void | Promise<void>;
  long?: boolean;
}

const begun = performance.now();
const benches = import.meta.glob<Benchmark>('./*.bench.ts');
const wanted = process.argv[2] ?? '';
const chosen = Object.entries(benches).filter(([file]) => file.includes(wanted));

if (chosen.length === 0) console.log(wanted ? `No benchmark is named ${wanted}` : 'No benchmark yet');
for (const [file, load] of chosen) {
  const { bench, long } = await load();
  if (long && !wanted) continue;
  console.log(`\n${file.slice(2, -'.bench.ts'.length)}`);
  await bench();
}
console.log(`\n${Math.round((performance.now() - begun) / 1000)} s in all`);
