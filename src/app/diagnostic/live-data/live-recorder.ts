import { computed, DestroyRef, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { pause } from '#core/pause';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import type { DiagnosticPid, LiveDataSample, ObdCommand } from '#model/diagnostic';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ReadingStore } from '../reading/reading-store';

export const MOST_VALUES = 5;
const REST = 1000;
const NONE: LiveDataSample[] = [];

const byPid = (one: ObdCommand, other: ObdCommand) => (one.pid < other.pid ? -1 : 1);

/** Reads the chosen values again and again. Whatever ends that, what was read stays, and the next start goes on with it. */
@Injectable()
export class LiveRecorder {
  private readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly toast = inject(ToastService);
  private readonly screen = inject(DestroyRef);
  private readonly task = injectTask();

  /** What the server has. */
  private readonly kept = linkedSignal(() => this.store.stored()?.graphs ?? NONE);
  readonly samples = linkedSignal(() => this.kept());
  private readonly choice = linkedSignal<ObdCommand[]>(() => this.store.stored()?.graphs?.at(-1)?.diagnosticPids ?? []);
  /** In the same order everywhere, so that gauge and line belong together. */
  readonly chosenPid = computed(() => this.choice().toSorted(byPid));
  readonly isRecord = signal(false);
  private runs = 0;
  private running = Promise.resolve();
  /** What the car said, while the server couldn't be reached to make it out. */
  private unread?: { timeStart: number; answers: string[] };

  constructor() {
    const unsaved = injectUnsaved('live-data', {
      isChanged: () => this.samples() !== this.kept() && this.samples().length > 0,
      // Whether a half recording is worth keeping, only its user knows.
      save: async () => false,
      draft: () => ({ samples: this.samples(), choice: this.choice() }),
      resume: ({ samples, choice }) => {
        this.samples.set(samples);
        this.choice.set(choice);
      },
    });
    const opening = effect(() => {
      if (!this.store.car.vehicle() || this.store.loading()) return;
      opening.destroy();
      untracked(unsaved.resume);
    });
  }

  choose(commands: ObdCommand[]): void {
    this.choice.set(commands);
  }

  removePid({ pid }: ObdCommand): void {
    const without = <T extends ObdCommand>(values: T[]) => values.filter((value) => value.pid !== pid);
    this.choice.update(without);
    this.samples.update((samples) =>
      samples.map((sample) => ({ ...sample, diagnosticPids: without(sample.diagnosticPids) })),
    );
  }

  async start(): Promise<void> {
    if (this.chosenPid().length > MOST_VALUES) return this.toast.errorToast('Error', 'Only 5 items allowed');
    if (!this.chosenPid().length || this.isRecord() || !(await this.store.isAdapterThere())) return;
    this.isRecord.set(true);
    const run = ++this.runs;
    // A reading that was on its way when the last run was stopped comes to its end first.
    this.running = this.running.then(() => this.record(run));
  }

  pauseRecord(): void {
    this.isRecord.set(false);
    this.runs++;
  }

  /** True once all of it is kept. */
  async finish(): Promise<boolean> {
    this.pauseRecord();
    const samples = this.samples();
    const isKept = await this.store.keep({ graphs: samples });
    if (isKept) this.giveUp();
    return isKept;
  }

  /** Nobody needs what isn't kept yet. */
  giveUp(): void {
    this.pauseRecord();
    this.kept.set(this.samples());
  }

  private async record(run: number): Promise<void> {
    while (run === this.runs && !this.screen.destroyed) {
      const sample = await this.task.run(() => this.read());
      if (sample) this.samples.update((samples) => [...samples, { ...sample, id: samples.length + 1 }]);
      else if (run === this.runs) this.pauseRecord();
      await pause(REST);
    }
  }

  private async read(): Promise<{ timeStart: number; diagnosticPids: DiagnosticPid[] }> {
    this.unread ??= { answers: await this.diagnostics.readLive(this.chosenPid()), timeStart: Date.now() };
    const { timeStart, answers } = this.unread;
    const diagnosticPids = await this.diagnostics.decode(answers);
    this.unread = undefined;
    return { timeStart, diagnosticPids };
  }
}
