import { signal } from '@angular/core';

export interface Pace {
  /** Percent, and milliseconds between two of them. */
  step: number;
  every: number;
  /** Where the bar waits for the end. */
  last: number;
}

/** For work that tells only its end: moves by itself and waits shortly before it. */
export class TimedProgress {
  private readonly point = signal(0);
  readonly percent = this.point.asReadonly();
  private readonly pace: Pace;
  private latest = 0;

  constructor(pace: Pace) {
    this.pace = pace;
  }

  /** The work's own answer. A later run takes the bar over. */
  async run<T>(work: Promise<T>): Promise<T> {
    const { step, every, last } = this.pace;
    const run = ++this.latest;
    this.point.set(0);
    const timer = setInterval(() => {
      if (run === this.latest) this.point.update((point) => Math.min(point + step, last));
    }, every);
    try {
      return await work;
    } finally {
      clearInterval(timer);
      if (run === this.latest) this.point.set(100);
    }
  }
}
