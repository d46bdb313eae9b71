import type { Camera, Material, Scene as SceneGraph, WebGLRenderer } from 'three';
import type { Scene } from './scene';

const PROGRAMS_READY_MS = 10_000;
const INTERVAL = 10;

/** A wait for programs, which the end of the scene cuts short. */
export interface ProgramPoll {
  timer: ReturnType<typeof setTimeout> | undefined;
  finish(ready: boolean): void;
}

/**
 * Answers whether all programs that draw `graph` are built. The graphics card builds them on the side; asking now and
 * then stalls nothing, and materials that are released meanwhile are not waited for.
 */
export function compileScene(scene: Scene, graph: SceneGraph, lens: Camera): Promise<boolean> {
  const { renderer } = scene;
  if (!scene.ready || !renderer || renderer.getContext().isContextLost()) return Promise.resolve(false);
  const started = performance.now();
  const waiting = renderer.compile(graph, lens);
  return new Promise((done) => {
    const poll: ProgramPoll = {
      timer: undefined,
      finish(ready) {
        clearTimeout(poll.timer);
        if (scene.programPoll === poll) scene.programPoll = null;
        done(ready);
      },
    };
    const ask = () => {
      try {
        dropReady(renderer, waiting);
        if (waiting.size === 0) return poll.finish(true);
        const late = performance.now() - started >= PROGRAMS_READY_MS;
        if (late || !scene.ready || renderer.getContext().isContextLost()) return poll.finish(false);
        poll.timer = setTimeout(ask, INTERVAL);
      } catch (cause) {
        scene.preparationError = String(cause);
        poll.finish(false);
      }
    };
    scene.programPoll = poll;
    ask();
  });
}

function dropReady({ properties }: WebGLRenderer, waiting: Set<Material>): void {
  for (const material of waiting) {
    const { currentProgram } = properties.get(material) as { currentProgram?: { isReady(): boolean } };
    if (!currentProgram || currentProgram.isReady()) waiting.delete(material);
  }
}
