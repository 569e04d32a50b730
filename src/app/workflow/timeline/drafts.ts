import { computed, linkedSignal, type Signal, signal } from '@angular/core';

interface Sent<D> {
  id: number;
  draft: D;
  isSaved?: boolean;
}

/** What was typed into rows, by their ids. What was sent shows until the server's next answer after it was saved. */
export class Drafts<D extends object, R extends object> {
  private readonly typed = signal<ReadonlyMap<number, D>>(new Map());
  /** In its order. */
  private readonly sent;
  /** Whether what was sent last was saved. */
  readonly answers = new Map<number, Promise<boolean>>();
  /** The rows as their user saw them when the typing began. */
  private readonly below = new Map<number, R>();

  private readonly shown = computed(() => {
    const all = new Map<number, D>();
    for (const [id, draft] of [...this.sent().map(({ id, draft }) => [id, draft] as const), ...this.typed()]) {
      all.set(id, { ...all.get(id), ...draft });
    }
    return all;
  });

  constructor(answer: Signal<unknown>) {
    this.sent = linkedSignal<unknown, readonly Sent<D>[]>({
      source: answer,
      computation: (_, former) => (former?.value ?? []).filter(({ isSaved }) => !isSaved),
    });
  }

  of(id: number): D | undefined {
    return this.shown().get(id);
  }

  /** What isn't on its way yet. */
  typedInto(id: number): D | undefined {
    return this.typed().get(id);
  }

  /** `row`: as it stands there, with what was sent. */
  type(id: number, changes: D, row: R): void {
    if (!this.typed().has(id)) this.below.set(id, row);
    this.keep(id, (typed) => Object.entries({ ...typed, ...changes }).filter(([, value]) => value !== undefined));
  }

  /** What a change of the row is said to go over. */
  seen(id: number): R | undefined {
    return this.below.get(id);
  }

  /** What the row will be once everything that is on its way has arrived. */
  sentTo(id: number): D | undefined {
    const drafts = this.sent().filter((sent) => sent.id === id);
    return drafts.length ? (Object.assign({}, ...drafts.map(({ draft }) => draft)) as D) : undefined;
  }

  /** Gives how to tell what became of it. Whatever was typed into the row since is still to be sent. */
  send(id: number, draft: D): { settle: () => void; takeBack: () => void; drop: () => void } {
    const sent: Sent<D> = { id, draft };
    const forget = () => this.sent.update((all) => all.filter((other) => other !== sent));
    this.sent.update((all) => [...all, sent]);
    this.below.delete(id);
    this.keep(id, (typed) => Object.entries(typed).filter(([field, value]) => value !== draft[field as keyof D]));
    return {
      settle: () => {
        sent.isSaved = true;
      },
      // Its user has been told, and knows what stands there now.
      takeBack: () => {
        forget();
        this.keep(id, (typed) => Object.entries({ ...draft, ...typed }));
        this.below.delete(id);
      },
      // Somebody else has written there: what was typed by now was typed before its user has seen it.
      drop: () => {
        forget();
        this.keep(id, () => []);
        this.below.delete(id);
      },
    };
  }

  private keep(id: number, fieldsOf: (typed: D) => [string, unknown][]): void {
    const fields = fieldsOf(this.typed().get(id) ?? ({} as D));
    const others = [...this.typed()].filter(([other]) => other !== id);
    this.typed.set(new Map(fields.length ? [...others, [id, Object.fromEntries(fields) as D]] : others));
  }

  /** For another visit. The device brings what was sent. */
  kept(): [id: number, draft: D, row?: R][] {
    return [...this.typed()].map(([id, draft]) => [id, draft, this.seen(id)]);
  }

  resume(drafts: [id: number, draft: D, row?: R][]): void {
    this.typed.set(new Map(drafts.map(([id, draft]) => [id, draft])));
    for (const [id, , row] of drafts) if (row) this.below.set(id, row);
  }
}
