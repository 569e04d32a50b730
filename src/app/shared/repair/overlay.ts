import { computed, signal } from '@angular/core';
import type { Changes } from '#core/http/http.service';

/** Records as the server gave them, under the changes that it has not answered yet. */
export class Overlay<R extends { id: number }> {
  private readonly records = signal<readonly R[]>([]);
  private readonly waiting = signal<readonly Changes<R>[]>([]);
  /** In the order in which they were made. */
  readonly changes = this.waiting.asReadonly();
  /** What has been changed after them and answered before: their own answers may not know it. */
  private readonly later = new WeakMap<Changes<R>, Partial<R>>();
  private readonly leaving = signal<readonly number[]>([]);

  readonly stored = this.records.asReadonly();
  readonly values = computed(() => {
    const [waiting, leaving] = [this.waiting(), this.leaving()];
    const records = leaving.length ? this.records().filter(({ id }) => !leaving.includes(id)) : this.records();
    if (!waiting.length) return records;
    return records.map((record) => {
      const changes = waiting.filter(({ id }) => id === record.id);
      return changes.length ? (Object.assign({}, record, ...changes) as R) : record;
    });
  });

  /** One that says the same stays the same object, so that nothing is drawn anew for it. */
  accept(records: readonly R[]): void {
    const former = new Map(this.records().map((record) => [record.id, record]));
    this.records.set(
      records.map((record) => {
        const known = former.get(record.id);
        return known && JSON.stringify(known) === JSON.stringify(record) ? known : record;
      }),
    );
  }

  merge(...news: Changes<R>[]): void {
    const byId = new Map(news.map((changes) => [changes.id, changes]));
    this.accept(this.records().map((record) => (byId.has(record.id) ? { ...record, ...byId.get(record.id) } : record)));
  }

  /** The answer to changes that were laid. */
  settle(changes: Changes<R>, news: Partial<R>): void {
    const waiting = this.waiting();
    for (const earlier of waiting.slice(0, waiting.indexOf(changes))) {
      if (earlier.id === changes.id) this.later.set(earlier, { ...this.later.get(earlier), ...changes });
    }
    this.merge({ ...news, ...this.later.get(changes), id: changes.id });
  }

  /** Shows them until the returned function is called. */
  lay(...changes: Changes<R>[]): () => void {
    this.waiting.update((waiting) => [...waiting, ...changes]);
    return () => this.waiting.update((waiting) => waiting.filter((change) => !changes.includes(change)));
  }

  /** Until the returned function is called. */
  hide(ids: readonly number[]): () => void {
    this.leaving.update((leaving) => [...leaving, ...ids]);
    return () => this.leaving.update((leaving) => leaving.filter((id) => !ids.includes(id)));
  }
}
