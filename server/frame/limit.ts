const MINUTE = 60_000;

/** How often somebody may do something in a minute. */
export class Limit {
  private readonly most: number;
  private counts = new Map<string, number>();
  /** By a clock that nobody sets back. */
  private since = performance.now();

  constructor(most: number) {
    this.most = most;
  }

  isReached(who: string): boolean {
    if (performance.now() - this.since > MINUTE) {
      this.counts.clear();
      this.since = performance.now();
    }
    return (this.counts.get(who) ?? 0) >= this.most;
  }

  count(who: string): void {
    this.counts.set(who, (this.counts.get(who) ?? 0) + 1);
  }

  forget(who: string): void {
    this.counts.delete(who);
  }
}
