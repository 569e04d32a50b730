import { appendFileSync } from 'node:fs';
import type { Reporter, Suite } from '@playwright/test/reporter';

/** Notes the tests that passed only at a later try, for whoever reads the end of the whole run. */
export default class Unsteady implements Reporter {
  private tests: Suite | undefined;

  onBegin(_config: unknown, tests: Suite): void {
    this.tests = tests;
  }

  onEnd(): void {
    const file = process.env.KORVEX_UNSTEADY;
    const unsteady = this.tests?.allTests().filter((test) => test.outcome() === 'flaky') ?? [];
    if (file) for (const test of unsteady) appendFileSync(file, `${test.titlePath().filter(Boolean).join(' › ')}\n`);
  }

  printsToStdio(): boolean {
    return false;
  }
}
