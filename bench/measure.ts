export interface Measurement {
  name: string;
  runs: number;
  /** Milliseconds per call. */
  median: number;
  p95: number;
  worst: number;
}

/** Calls `work` for about `seconds` after a warm-up and prints the time of one call. */
export function measure(name: string, work: () => void, seconds = 2): Measurement {
  const warmUntil = performance.now() + (seconds * 1000) / 4;
  while (performance.now() < warmUntil) work();

  const times: number[] = [];
  const until = performance.now() + seconds * 1000;
  for (let start = performance.now(); start < until; ) {
    work();
    const end = performance.now();
    times.push(end - start);
    start = end;
  }
  return summarise(name, times);
}

/** Prints what calls took that were timed elsewhere, and whatever else there is to say of them. */
export function summarise(name: string, times: number[], remark = ''): Measurement {
  times.sort((a, b) => a - b);
  const at = (share: number) => times[Math.min(times.length - 1, Math.floor(times.length * share))];
  const result = { name, runs: times.length, median: at(0.5), p95: at(0.95), worst: at(1) };
  report(result, remark);
  return result;
}

function report({ name, runs, median, p95, worst }: Measurement, remark: string): void {
  const ms = (value: number) => `${value.toFixed(3).padStart(9)} ms`;
  console.log(
    `${name.padEnd(44)} median ${ms(median)}   95% ${ms(p95)}   worst ${ms(worst)}   ${runs} calls   ${remark}`,
  );
}
