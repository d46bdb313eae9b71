import { type Profiler, Session } from 'node:inspector/promises';

export type Profile = Profiler.Profile;

/** Looks four times a millisecond at what the thread does. That slows it down by some 5 %. */
export async function profiled(work: () => void | Promise<void>): Promise<Profile> {
  const session = new Session();
  session.connect();
  await session.post('Profiler.enable');
  await session.post('Profiler.setSamplingInterval', { interval: 250 });
  await session.post('Profiler.start');
  await work();
  const { profile } = await session.post('Profiler.stop');
  session.disconnect();
  return profile;
}

/**
 * How often the profiler met a function or what it called, by the function's `name` in the bundle. It looks at the
 * thread only while that runs, so that other work on the machine counts for nothing.
 */
export function timeIn({ nodes }: Profile, name: string): number {
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const count = (id: number, inside: boolean): number => {
    const node = byId.get(id);
    if (!node) return 0;
    const within = inside || node.callFrame.functionName === name;
    const own = within ? (node.hitCount ?? 0) : 0;
    return (node.children ?? []).reduce((sum, child) => sum + count(child, within), own);
  };
  return count(nodes[0].id, false);
}
