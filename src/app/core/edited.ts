import { computed, type Signal, signal, type WritableSignal } from '@angular/core';

/**
 * A record that the user edits. It knows what the server last said, so that a save sends only what the
 * user changed, and an answer that comes late never takes away what was typed meanwhile.
 */
export interface Edited<T extends object> {
  /** As it stands in the form. */
  value: WritableSignal<T>;
  /** Only the fields that differ from the server's. */
  changes: Signal<Partial<T>>;
  isChanged: Signal<boolean>;
  /** Another record takes this one's place. */
  load: (record: T) => void;
  /** The server's record after a save or a new read; fields edited since `sent` stay as typed. */
  accept: (record: T, sent?: T) => void;
}

export function edited<T extends object>(initial: T): Edited<T> {
  const stored = signal(initial);
  const value = signal(initial);
  const changes = computed(() => difference(stored(), value()));
  return {
    value,
    changes,
    isChanged: computed(() => Object.keys(changes()).length > 0),
    load: (record) => {
      stored.set(record);
      value.set(record);
    },
    accept: (record, sent = stored()) => {
      const typedSince = difference(sent, value());
      stored.set(record);
      value.set({ ...record, ...typedSince });
    },
  };
}

function difference<T extends object>(former: T, latter: T): Partial<T> {
  const changed = Object.entries(latter).filter(([field, value]) => value !== former[field as keyof T]);
  return Object.fromEntries(changed) as Partial<T>;
}
