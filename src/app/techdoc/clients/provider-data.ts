import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { AppCacheService } from '#core/http/app-cache.service';
import { toApiError } from '#core/http/api-error';
import { HttpService } from '#core/http/http.service';
import { ToastService } from '#core/toast/toast.service';

/** What the provider calls its kinds of pictures. */
export type MotorDocumentType = 'Specifications' | 'WiringDiagrams' | 'ComponentLocations' | 'ServiceProcedures';

interface Kept {
  /** The beginning of the answer's key, and what tells it from others. */
  key: string;
  lifetime?: number;
  params?: Record<string, string>;
}

/** An answer kept comes as late as a quick one of the server. */
const DELAY = 500;
export const LIST_LIFETIME = 3_000_000;

/** Asks the data provider for what belongs to a car, and asks for nothing twice. */
@Injectable({ providedIn: 'root' })
export class ProviderData {
  private readonly http = inject(HttpService);
  private readonly cache = inject(AppCacheService);

  load<T>(path: string, vehicle: Params, { key, lifetime, params }: Kept): Promise<T> {
    const { engine, ...others } = vehicle;
    const body = engine ? vehicle : others;
    return this.cache.cacheLoad(key, () => this.http.ask<T>(path, body, { params }), { lifetime, delay: DELAY });
  }

  /** Base64 of a PNG. The same picture serves every car. */
  loadPicture(group: string, documentType: MotorDocumentType, id: string, vehicle: Params): Promise<string> {
    const path = `/motor/document/${encodeURIComponent(id)}`;
    return this.load(path, vehicle, { key: group + id, params: { documentType } });
  }
}

export const pictureAddress = (data: string): string => `data:image/png;base64,${data}`;

/** Pictures by their ids. Those that fail are missing, and the first failure is told. */
export function injectPictures(): (
  ids: string[],
  load: (id: string) => Promise<string>,
) => Promise<Map<string, string>> {
  const toast = inject(ToastService);
  return async (ids, load) => {
    const answers = await Promise.allSettled(ids.map(load));
    const failed = answers.find((answer) => answer.status === 'rejected');
    if (failed) toast.errorPopupApi(toApiError(failed.reason));
    const arrived = answers.flatMap((answer, place) =>
      answer.status === 'fulfilled' ? [[ids[place], pictureAddress(answer.value)] as const] : [],
    );
    return new Map(arrived);
  };
}
