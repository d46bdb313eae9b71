import type { RenderCapabilities } from '../../page/handles/sceneHandles';

const COUNTS = [0, 2, 4, 8];

interface Renderer {
  getContext(): WebGLRenderingContext | WebGL2RenderingContext;
}

/** What the graphics card offers. Every doubt counts as the least. */
export function capabilities(renderer: Renderer | null | undefined): RenderCapabilities {
  if (!renderer) return { webgl: 0, samples: [0] };
  const context = renderer.getContext();
  if (!('getInternalformatParameter' in context)) return { webgl: 1, samples: [0] };
  return { webgl: 2, samples: offeredSamples(context) };
}

/** The most samples for a pixel that were asked for and are to be had. */
export function samples(request: number, { samples: offered }: Pick<RenderCapabilities, 'samples'>): number {
  if (!COUNTS.includes(request)) return 0;
  return Math.max(0, ...offered.filter((count) => count <= request));
}

function offeredSamples(gl: WebGL2RenderingContext): number[] {
  try {
    const most: number = gl.getParameter(gl.MAX_SAMPLES) ?? 0;
    const countsOf = (format: number): number[] =>
      Array.from(gl.getInternalformatParameter(gl.RENDERBUFFER, format, gl.SAMPLES) ?? []);
    const colour = countsOf(gl.RGBA8);
    const depth = countsOf(gl.DEPTH_COMPONENT24);
    return COUNTS.filter(
      (count) => count === 0 || (count <= most && colour.includes(count) && depth.includes(count)),
    );
  } catch {
    return [0];
  }
}
