import { defineConfig } from 'vitest/config';

/** A busy machine may take its time: what never comes still fails. */
export default defineConfig({
  test: { testTimeout: 120_000, expect: { poll: { timeout: 100_000 } }, setupFiles: ['tools/client-tests.setup.ts'] },
});
