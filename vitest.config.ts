import { defineConfig } from 'vitest/config';
import { LONGEST_WAIT } from './test/longestWait.mjs';

const expect = { poll: { timeout: LONGEST_WAIT } };

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          environment: 'node',
          include: ['src/**/*.test.ts', 'host/**/*.test.ts', 'test/*.test.ts'],
          expect,
          // Whole battles run in some of these; a busy machine must not turn them red.
          testTimeout: 240_000,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          name: 'browser',
          environment: 'node',
          include: ['test/browser/**/*.test.ts'],
          expect,
          testTimeout: 300_000,
          hookTimeout: 180_000,
        },
      },
    ],
  },
});
