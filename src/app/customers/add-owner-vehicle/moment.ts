import { DestroyRef, effect, inject, Injectable, Injector, signal } from '@angular/core';

/**
 * What the user is about. An answer belongs to the moment in which it was asked for: whoever has typed on,
 * opened another vehicle or left the screen since is not taken elsewhere by it.
 */
@Injectable()
export class Moment {
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  /** In the middle of a text. */
  readonly isTyping = signal(false);
  isLeft = false;
  private count = 0;

  constructor() {
    this.destroyRef.onDestroy(() => {
      this.isLeft = true;
      this.pass();
    });
  }

  /** The user goes on with something else. */
  pass(): void {
    this.count++;
  }

  /** Tells later whether the moment still lasts. */
  hold(): () => boolean {
    const { count } = this;
    return () => count === this.count;
  }

  /**
   * Waits until nobody is typing: a dialog would swallow the rest of the text. False when the screen was left
   * before.
   */
  pause(isReady: () => boolean = () => true): Promise<boolean> {
    return new Promise((resolve) => {
      if (this.isLeft) return resolve(false);
      this.destroyRef.onDestroy(() => resolve(false));
      const watch = effect(
        () => {
          if (this.isTyping() || !isReady()) return;
          watch.destroy();
          resolve(true);
        },
        { injector: this.injector },
      );
    });
  }
}
