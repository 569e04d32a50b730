import { computed, DestroyRef, inject, type Signal, signal } from '@angular/core';
import { type MediaKey, MediaService } from '#core/clients/media.service';
import { isConnectionError } from '#core/http/api-error';
import { injectRead } from '#core/read';
import { AppConstants } from '#core/settings/app-constants';
import { ToastService } from '#core/toast/toast.service';
import type { MediaAttachment, MediaRecordTable } from '#model/media';

/** Whose files a strip or dialog is about. */
export interface MediaRecord {
  recordTable: MediaRecordTable;
  recordId: number;
  key: MediaKey;
  keyId: number;
  /** The repair on whose page a concern stands. */
  repairId?: number;
}

export interface MediaList {
  /** The record's own files; undefined until they are known. */
  own: Signal<MediaAttachment[] | undefined>;
  /** Also those of other records that the server lists with them. */
  all: Signal<MediaAttachment[]>;
  failed: Signal<boolean>;
  reload: () => void;
}

interface Answer {
  recordId?: number;
  items: MediaAttachment[];
}

/** The files of a record, read anew whenever any have changed. */
export function injectMediaList(record: () => MediaRecord | undefined, isNarrowed: () => boolean): MediaList {
  const [service, toast] = [inject(MediaService), inject(ToastService)];
  const changes = signal(0);
  const reload = () => changes.update((count) => count + 1);
  const updates = service.subscribe(reload);
  inject(DestroyRef).onDestroy(() => updates.unsubscribe());

  const read = injectRead({
    params: () => {
      const asked = record();
      return asked && { ...asked, change: changes() };
    },
    load: async ({ recordId, key, keyId, recordTable, repairId }): Promise<Answer> => ({
      recordId,
      items: await service.getMediaAttachment(recordId, key, keyId, recordTable, repairId),
    }),
    initial: { items: [] },
    // Files can be added without a line: a message would only cover the buttons for it.
    tell: (error) => isConnectionError(error) || toast.errorPopupApi(error),
  });
  /** The former record's files are never taken for the next one's. */
  const items = computed(() => (read.value().recordId === record()?.recordId ? read.value().items : undefined));
  const own = computed(() => {
    const id = record()?.recordId;
    return id === undefined ? undefined : items()?.filter((item) => !isNarrowed() || item.recordId === id);
  });
  return { own, all: computed(() => items() ?? []), failed: read.failed, reload };
}

/** Files are served below the server's base, not its REST root; no other host is asked for any. */
export const fileUrl = (path: string | null | undefined) =>
  /^\/(?!\/)/.test(path ?? '') ? AppConstants.urlREST + path : '';
