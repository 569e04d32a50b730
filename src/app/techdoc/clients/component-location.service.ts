import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { HttpService } from '#core/http/http.service';
import type { ComponentLocation } from '#model/techdoc';
import { ProviderData } from './provider-data';

@Injectable({ providedIn: 'root' })
export class ComponentLocationService {
  private readonly http = inject(HttpService);
  private readonly provider = inject(ProviderData);

  getLocationsById(applicationId: string, request: Params): Promise<ComponentLocation> {
    return this.http.ask(`/motor/locations/${encodeURIComponent(applicationId)}`, request);
  }

  getDocumentsById(id: string, request: Params): Promise<string> {
    return this.provider.loadPicture('ComponentLocations', 'ComponentLocations', id, request);
  }
}
