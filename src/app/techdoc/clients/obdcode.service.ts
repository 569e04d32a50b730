import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { HttpService } from '#core/http/http.service';
import type { CodeRepairInformation, TechDocAnswer } from '#model/techdoc';
import { ProviderData } from './provider-data';

/** What is known of a trouble code. */
@Injectable({ providedIn: 'root' })
export class ObdcodeService {
  private readonly http = inject(HttpService);
  private readonly provider = inject(ProviderData);

  getDtcCode(code: string, vehicle: Params, source: string[] = []): Promise<TechDocAnswer> {
    return this.http.ask('/techdoc/search', { ...vehicle, keyword: code, source, type: ['OBD'] });
  }

  getRepairDTC(code: string, vehicle: Params): Promise<CodeRepairInformation | null> {
    const key = `DtcRepair${code}${JSON.stringify(vehicle)}`;
    return this.provider.load('/motor/dtc', { ...vehicle, keyword: code }, { key });
  }
}
