import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { LocalStorageService } from '../storage/local-storage.service';
import type { Tour, TourStep } from './tours';

/** Somebody's click still belongs to the step that it ends. */
const LAST_LOOK = 200;
const MENU = '/main/menu';

/** The guided tour that runs, at most one, and its step. A reload forgets it. */
@Injectable({ providedIn: 'root' })
export class StepsService {
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly tour = signal<Tour | null>(null);
  private lastSeen = MENU;
  /** A new object each time that a step begins, also when it begins anew. */
  readonly step = signal<TourStep | null>(null);

  /** Loads what draws a tour before one begins: a page never gets a file that it missed once. */
  prepare: () => Promise<unknown> = async () => {};

  async initiateTour(id: string): Promise<void> {
    const [{ TOUR_DEFINITIONS }] = await Promise.all([import('./tours'), this.prepare()]);
    const tour = TOUR_DEFINITIONS.find((definition) => definition.id === id) ?? null;
    this.tour.set(tour);
    this.step.set(tour && { ...tour.steps[0] });
  }

  /** Goes on from this screen with the first of these tours that leads over it. False when none does. */
  async initiateHere(ids: readonly string[]): Promise<boolean> {
    const [{ TOUR_DEFINITIONS }, { pageElements }] = await Promise.all([import('./tours'), import('./page-elements')]);
    const id = ids.find((id) =>
      TOUR_DEFINITIONS.find((tour) => tour.id === id)!.steps.some(
        ({ selectorOfEl, button }) => !button && pageElements(selectorOfEl).length,
      ),
    );
    if (!id) return false;
    await this.initiateTour(id);
    await this.recoverTour();
    return true;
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

  /** Where the current task begins, else where the user has got to alone, or has gone back to. */
  async recoverTour(): Promise<void> {
    // Seldom wanted, by nobody who is yet to sign in.
    const { pageElements } = await import('./page-elements');
    const [tour, current] = [this.tour(), this.step()];
    if (!tour || !current) return;
    const place = current.step - (current.revertStep ?? 0) - 1;
    const [task, ...later] = tour.steps.slice(place);
    // The help that a tour ends with is on every screen.
    const others = [...later.filter(({ button }) => !button), ...tour.steps.slice(0, place).reverse()];
    const here = [task, ...others].find(({ selectorOfEl }) => pageElements(selectorOfEl).length);
    if (here) return this.step.set({ ...here });
    // Nothing of it is on this screen: back to where the tour was left, else to where it begins.
    const isLeftHere = this.router.url === this.lastSeen;
    this.step.set({ ...(isLeftHere ? tour.steps[0] : task) });
    void this.router.navigateByUrl(isLeftHere ? MENU : this.lastSeen);
  }

  /** The bubble stands on this screen. */
  noteSeen(): void {
    this.lastSeen = this.router.url;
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
