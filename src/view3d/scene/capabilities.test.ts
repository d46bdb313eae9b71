/*
 * Tests which sample counts a graphics card is found to offer, and which of them a request gets,
 * with small fakes in place of a WebGL context.
 */
import { expect, test } from 'vitest';
import { capabilities, samples } from './capabilities';

/**
 * The format constants are the keys of `counts`, so each format is answered with its own list.
 */
function card(most: number, colour: number[], depth: number[]): WebGL2RenderingContext {
  const counts: Record<string, number[]> = { colour, depth };
  return {
    MAX_SAMPLES: 'most',
    RGBA8: 'colour',
    DEPTH_COMPONENT24: 'depth',
    getParameter: () => most,
    getInternalformatParameter: (_target: unknown, format: string) => Int32Array.from(counts[format]),
  } as unknown as WebGL2RenderingContext;
}

test.each([
  ['what colours and depth both bear', card(8, [8, 4, 2], [4, 2]), [0, 2, 4]],
  ['no more than the most', card(2, [8, 4, 2], [8, 4, 2]), [0, 2]],
  ['only the counts that the panel knows', card(16, [16, 6, 4], [16, 6, 4]), [0, 4]],
  ['none when the card refuses the question', {} as WebGL2RenderingContext, [0]],
])('offers %s', (_case, context, offered) => {
  expect(capabilities({ getContext: () => context }).samples).toEqual(offered);
});

// A request falls to the next lower count on offer. Three is no known count and gets 0, even
// though 2 is there.
test.each([
  [4, [0, 2, 8], 2],
  [8, [0, 2, 4], 4],
  [2, [0, 4], 0],
  [3, [0, 2, 4], 0],
])('of %i samples with %j on offer it takes %i', (request, offered, taken) => {
  expect(samples(request, { samples: offered })).toBe(taken);
});
