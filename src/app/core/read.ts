import { computed, effect, inject, linkedSignal, resource, type Signal, signal, untracked } from '@angular/core';
import type { ApiError } from '#model/api-error';
import { isGone, toApiError } from './http/api-error';
import { KeptLists } from './http/kept-lists';
import { Reach } from './http/reach';
import { ToastService } from './toast/toast.service';

export interface Read<T> {
  value: Signal<T>;
  loading: Signal<boolean>;
  /** The last try brought nothing: the screen offers another one. */
  failed: Signal<boolean>;
  /** It failed because there is no such thing any more. */
  isGone: Signal<boolean>;
  /** Also while an answer is on its way, which may not know yet what has changed. */
  reload: () => void;
}

/**
 * What a screen shows from the server. An older answer never replaces a newer one, the former value
 * stays until the next one is there, and a failure is told once.
 */
export function injectRead<T, P>(options: {
  /** Nothing is loaded while this gives undefined. */
  params: () => P;
  load: (params: NonNullable<P>) => Promise<T>;
  initial: NoInfer<T>;
  /** Of lists that seldom change: read anew once somebody has changed one. */
  isKept?: boolean;
  /** Shows a failure in another way than a toast. */
  tell?: (error: ApiError) => void;
}): Read<T> {
  const toast = inject(ToastService);
  const gone = signal(false);
  let isOutdated = false;
  const answer = resource({
    params: options.params,
    loader: async ({ params, abortSignal }) => {
      try {
        for (;;) {
          isOutdated = false;
          const value = await options.load(params as NonNullable<P>);
          if (!isOutdated || abortSignal.aborted) return { value };
        }
      } catch (error) {
        if (!abortSignal.aborted) {
          const apiError = toApiError(error);
          gone.set(isGone(apiError));
          if (options.tell) options.tell(apiError);
          else toast.errorPopupApi(apiError);
        }
        return undefined;
      }
    },
  });
  const value = linkedSignal<{ value: T } | undefined, T>({
    source: answer.value,
    computation: (latest, former) => (latest ? latest.value : (former?.value ?? options.initial)),
  });
  const failed = computed(() => answer.status() === 'resolved' && !answer.value());
  const reload = () => {
    isOutdated = !answer.reload();
  };
  if (options.isKept) onListChange(reload);
  onReturn(() => failed() && reload());
  return {
    value: value.asReadonly(),
    loading: answer.isLoading,
    failed,
    isGone: computed(() => failed() && gone()),
    reload,
  };
}

/** Somebody has changed one of the lists that a shop seldom changes, such as its workers. */
export function onListChange(read: () => unknown): void {
  const { changes } = inject(KeptLists);
  const known = changes();
  effect(() => {
    if (changes() > known) untracked(read);
  });
}

/** The server answers again: for what couldn't be read before. */
export function onReturn(ask: () => unknown): void {
  const { isAway } = inject(Reach);
  let wasAway = false;
  effect(() => {
    const isBack = wasAway && !isAway();
    wasAway = isAway();
    if (isBack) untracked(ask);
  });
}
