import { computed, inject, type Signal, signal } from '@angular/core';
import type { ApiError } from '#model/api-error';
import { isGone, toApiError } from './http/api-error';
import { ToastService } from './toast/toast.service';

export interface Task {
  /** True while any of its requests runs. */
  loading: Signal<boolean>;
  /** What it failed at last doesn't exist any more. */
  isGone: Signal<boolean>;
  /** The result, or undefined when the work failed (which the user is told) or was refused. */
  run: <T>(work: () => Promise<T>) => Promise<T | undefined>;
  /** Once nothing runs any more. */
  ended: () => Promise<unknown>;
}

/** What a screen does on the server. `tell` shows a failure in another way than a toast. */
export function injectTask(tell?: (error: ApiError) => void): Task {
  const toast = inject(ToastService);
  const running = signal(0);
  const gone = signal(false);
  let last: Promise<unknown> = Promise.resolve();
  const run = async <T>(work: () => Promise<T>): Promise<T | undefined> => {
    running.update((count) => count + 1);
    try {
      return await work();
    } catch (error) {
      const apiError = toApiError(error);
      gone.set(isGone(apiError));
      if (tell) tell(apiError);
      else toast.errorPopupApi(apiError);
      return undefined;
    } finally {
      running.update((count) => count - 1);
    }
  };
  return {
    loading: computed(() => running() > 0),
    isGone: gone.asReadonly(),
    run: (work) => {
      const result = run(work);
      last = Promise.all([last, result]);
      return result;
    },
    ended: async () => {
      await last;
    },
  };
}
