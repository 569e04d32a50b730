const MINUTE = 60_000;

/** How often somebody may do something in a minute, or in another time. */
export class Limit {
  private readonly most: number;
  private readonly time: number;
  private counts = new Map<string, number>();
  /** By a clock that nobody sets back. */
  private since = performance.now();

  constructor(most: number, time = MINUTE) {
    this.most = most;
    this.time = time;
  }

  isReached(who: string): boolean {
    if (performance.now() - this.since > this.time) {
      this.counts.clear();
      this.since = performance.now();
    }
    return (this.counts.get(who) ?? 0) >= this.most;
  }

  count(who: string, times = 1): void {
    this.counts.set(who, (this.counts.get(who) ?? 0) + times);
  }

  forget(who: string): void {
    this.counts.delete(who);
  }
}
