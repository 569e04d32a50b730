import { spawnSync } from 'node:child_process';

// Everything that must hold before a change lands, in the order in which it fails fastest.

const steps: [name: string, command: string][] = [
  ['Lint', 'npm run lint --silent'],
  ['Types', 'npm run types --silent'],
  ['Server and rules', 'vitest run'],
  ['Client', 'ng test'],
  ['Build', 'npm run build --silent'],
  ['Browser', 'playwright test --config e2e/playwright.config.ts'],
];

for (const [index, [name, command]] of steps.entries()) {
  console.log(`\n=== ${name}`);
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit' });
  if (status !== 0) {
    console.log(`\n${name} failed.\n${index} passed, 1 failed`);
    process.exit(1);
  }
}
console.log(`\n${steps.length} passed, 0 failed`);
