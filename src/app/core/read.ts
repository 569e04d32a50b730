import { computed, DestroyRef, effect, inject, PendingTasks, type Signal, signal, untracked } from '@angular/core';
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
  const [toast, tasks] = [inject(ToastService), inject(PendingTasks)];
  const params = computed(options.params);
  const tries = signal(0);
  /** A new object for each answer that is asked for. */
  const question = computed(() => ({ params: params(), tries: tries() }));
  const value = signal(options.initial);
  const answered = signal<{ question?: object; failure?: ApiError }>({});
  const isAnswered = computed(() => answered().question === question());
  let isOutdated = false;
  let isLeft = false;
  inject(DestroyRef).onDestroy(() => (isLeft = true));

  const ask = async (asked: object, wanted: NonNullable<P>) => {
    const isLate = () => isLeft || untracked(question) !== asked;
    const end = tasks.add();
    try {
      let latest: T;
      do {
        isOutdated = false;
        latest = await options.load(wanted);
      } while (isOutdated && !isLate());
      if (isLate()) return;
      value.set(latest);
      answered.set({ question: asked });
    } catch (error) {
      if (isLate()) return;
      const failure = toApiError(error);
      answered.set({ question: asked, failure });
      if (options.tell) options.tell(failure);
      else toast.errorPopupApi(failure);
    } finally {
      end();
    }
  };
  effect(() => {
    const asked = question();
    if (asked.params !== undefined) untracked(() => void ask(asked, asked.params as NonNullable<P>));
  });

  const failed = computed(() => isAnswered() && !!answered().failure);
  const loading = computed(() => question().params !== undefined && !isAnswered());
  const reload = () => {
    if (untracked(loading)) isOutdated = true;
    else tries.update((count) => count + 1);
  };
  if (options.isKept) onListChange(reload);
  onReturn(() => failed() && reload());
  return {
    value: value.asReadonly(),
    loading,
    failed,
    isGone: computed(() => failed() && isGone(answered().failure!)),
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
