import { defineConfig } from 'vitest/config';

/** Tests of the server, the records and the tools, and of the client's services against a running server. */
export default defineConfig({
  test: {
    include: ['server/**/*.spec.ts', 'tools/**/*.spec.ts', 'e2e/*.test.ts'],
    environment: 'node',
    testTimeout: 30_000,
  },
});
