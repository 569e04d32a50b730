import { inject, Injectable, signal } from '@angular/core';
import { LocalStorageService } from '../storage/local-storage.service';
import { pageElements } from './page-elements';
import type { Tour, TourStep } from './tours';

/** Somebody's click still belongs to the step that it ends. */
const LAST_LOOK = 200;

/** The guided tour that runs, at most one, and its step. A reload forgets it. */
@Injectable({ providedIn: 'root' })
export class StepsService {
  private readonly storage = inject(LocalStorageService);
  private readonly tour = signal<Tour | null>(null);
  /** A new object each time that a step begins, also when it begins anew. */
  readonly step = signal<TourStep | null>(null);

  async initiateTour(id: string): Promise<void> {
    const { TOUR_DEFINITIONS } = await import('./tours');
    const tour = TOUR_DEFINITIONS.find((definition) => definition.id === id) ?? null;
    this.tour.set(tour);
    this.step.set(tour && { ...tour.steps[0] });
  }

  /** What the user may do next: whoever is quick has done the next thing before its bubble shows. */
  upcoming(): readonly TourStep[] {
    const current = this.step();
    return current ? this.tour()!.steps.slice(current.step - 1, current.step + 1) : [];
  }

  /** The user has done what this step asks for. */
  setStep(done: TourStep): void {
    const tour = this.tour();
    setTimeout(() => {
      const current = this.step();
      // Done twice, or the tour has been closed since.
      if (!tour || !current || tour !== this.tour() || done.step < current.step) return;
      const next = tour.steps[done.step];
      if (next && !(next.isOnlyIfThere && !document.querySelector(next.selectorOfEl))) this.step.set({ ...next });
      else this.end();
    }, LAST_LOOK);
  }

  /** From where the current task can be taken up again, or further back for whoever has gone back since. */
  recoverTour(): void {
    const [tour, current] = [this.tour(), this.step()];
    if (!tour || !current) return;
    const steps = tour.steps.slice(0, current.step - (current.revertStep ?? 0));
    const step = steps.findLast(({ selectorOfEl }) => pageElements(selectorOfEl).length) ?? steps.at(-1)!;
    this.step.set({ ...step });
  }

  setCloseSteps(): void {
    this.tour.set(null);
    this.step.set(null);
  }

  private end(): void {
    this.storage.removeGreenPathId();
    this.setCloseSteps();
  }
}
