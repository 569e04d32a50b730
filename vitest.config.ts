import { defineConfig } from 'vitest/config';
import { ownHost } from './tools/host.ts';

/** Tests of the server, the records and the tools, and of the client's services against a running server. */
export default defineConfig({
  test: {
    include: ['server/**/*.spec.ts', 'tools/**/*.spec.ts', 'e2e/*.test.ts'],
    environment: 'node',
    // The page that the client believes to be on.
    environmentOptions: { jsdom: { url: `http://${ownHost()}:8080/` } },
    // A busy machine may take its time: what never comes still fails.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 100_000 } },
  },
});
