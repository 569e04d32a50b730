import { inject, Injectable } from '@angular/core';
import type { Integration, IntegrationPackages } from '#model/integration';
import { HttpService } from '../http/http.service';
import type { WriteOptions } from '../http/request-id';
import { LocalStorageService } from '../storage/local-storage.service';

/** The shop's links to outside services. */
@Injectable({ providedIn: 'root' })
export class IntegrationService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);

  getById(id: number): Promise<Integration> {
    return this.http.get(`/integration/${id}`);
  }

  createNew<Service extends keyof IntegrationPackages>(
    link: Partial<Integration> & { service: Service; packageName: IntegrationPackages[Service] },
  ): Promise<Integration> {
    return this.http.post('/integration', link);
  }

  update(link: Integration, write: WriteOptions): Promise<unknown> {
    return this.http.put('/integration', link, write);
  }

  updateIntegration(link: Integration): Promise<unknown> {
    return this.update(link, {});
  }

  delete(id: number): Promise<unknown> {
    return this.http.delete(`/integration/${id}`);
  }

  getIntegrationByShopAndServices<Service extends keyof IntegrationPackages>(
    service: Service,
    packageName: IntegrationPackages[Service],
  ): Promise<Integration | null> {
    return this.http.get(`/shop/${this.storage.getShopId()}/integration/${service}/${packageName}`);
  }
}
