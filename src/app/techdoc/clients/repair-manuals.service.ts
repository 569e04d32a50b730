import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { HttpService } from '#core/http/http.service';
import type { ServiceManual } from '#model/techdoc';
import { ProviderData } from './provider-data';

@Injectable({ providedIn: 'root' })
export class RepairManualsService {
  private readonly http = inject(HttpService);
  private readonly provider = inject(ProviderData);

  getProceduresById(id: string, vehicle: Params): Promise<ServiceManual> {
    return this.http.ask(`/motor/procedures/${encodeURIComponent(id)}`, vehicle);
  }

  getDocumentsById(id: string, vehicle: Params): Promise<string> {
    return this.provider.loadPicture('ServiceProcedures', 'ServiceProcedures', id, vehicle);
  }
}
