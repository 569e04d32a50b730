import { inject, Injectable } from '@angular/core';
import { LocalStorageService } from './storage/local-storage.service';
import { Unsaved } from './unsaved';

/** Set while the page is loaded anew for another worker. */
const KEY = 'takenOver';

/**
 * All tabs of a browser share one sign-in. One that still shows the screens of the worker before would save under the
 * new worker's name, so it starts anew.
 */
@Injectable({ providedIn: 'root' })
export class TabWorker {
  private readonly storage = inject(LocalStorageService);
  private readonly unsaved = inject(Unsaved);
  /** None outside the signed-in area. */
  private workerId: number | undefined;
  private isLeaving = false;

  constructor() {
    addEventListener('storage', () => this.isTakenOver());
  }

  /** True when the page was loaded anew for this worker. */
  begin(): boolean {
    this.workerId = this.storage.getWorker()?.id;
    const isNew = sessionStorage.getItem(KEY) !== null;
    sessionStorage.removeItem(KEY);
    return isNew;
  }

  end(): void {
    this.workerId = undefined;
  }

  isSignedIn(): boolean {
    return this.workerId !== undefined;
  }

  /** Then nothing is sent from here any more. */
  isTakenOver(): boolean {
    const present = this.storage.getWorker()?.id;
    if (this.isLeaving || !this.workerId || !present || present === this.workerId) return this.isLeaving;
    this.isLeaving = true;
    sessionStorage.setItem(KEY, '');
    location.hash = this.unsaved.handOver(this.workerId) ?? '/main/menu';
    location.reload();
    return true;
  }
}
