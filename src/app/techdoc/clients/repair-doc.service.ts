import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { AppCacheService } from '#core/http/app-cache.service';
import { HttpService } from '#core/http/http.service';
import type { TechDocAnswer, TechDocSearchRequest, TroubleCodeRecord } from '#model/techdoc';

const DELAY = 500;

/** Searches manuals, bulletins, trouble codes and component locations. */
@Injectable({ providedIn: 'root' })
export class RepairDocService {
  private readonly http = inject(HttpService);
  private readonly cache = inject(AppCacheService);

  /** Cleans the keyword in the request itself. The same search is answered once until the sign-out. */
  getTechDocs(request: TechDocSearchRequest): Promise<TechDocAnswer> {
    request.keyword &&= request.keyword.replace(/^[\s,]+|[\s,]+$/g, '');
    const key = `ComponentLocations${JSON.stringify(request)}`;
    return this.cache.cacheLoad(key, () => this.http.ask('/techdoc/search', request), { delay: DELAY });
  }

  getDtcData({ modelYear, modelMake, modelName, modelTrim, keyword }: Params): Promise<TroubleCodeRecord[]> {
    const vehicle = { modelYear: Number(modelYear), modelMake, modelName, modelTrim };
    return this.http.ask('/diagnostic/DTCInfo', { ...vehicle, keyword, generalSearch: false, searchSpan: [] });
  }
}
