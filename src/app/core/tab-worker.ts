import { inject, Injectable } from '@angular/core';
import { LocalStorageService } from './storage/local-storage.service';

/** Set while the page is loaded anew for another worker. */
const KEY = 'takenOver';

/**
 * All tabs of a browser share one sign-in. One that still shows the screens of the worker before would save under the
 * new worker's name, so it starts anew.
 */
@Injectable({ providedIn: 'root' })
export class TabWorker {
  private readonly storage = inject(LocalStorageService);
  /** None outside the signed-in area. */
  private workerId: number | undefined;
  private handOver: (formerId: number) => string | undefined = () => undefined;
  private isLeaving = false;

  constructor() {
    addEventListener('storage', () => this.isTakenOver());
  }

  /** `handOver` keeps what was typed, and gives the address of its screen. True when the page was loaded anew. */
  begin(handOver: (formerId: number) => string | undefined): boolean {
    this.handOver = handOver;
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
    location.hash = this.handOver(this.workerId) ?? '/main/menu';
    location.reload();
    return true;
  }
}
