import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import type { SpecificationCategory, SpecificationLine } from '#model/techdoc';
import { LIST_LIFETIME, ProviderData } from './provider-data';

/** Torques, clearances and pressures. */
@Injectable({ providedIn: 'root' })
export class RepairSpecificationService {
  private readonly provider = inject(ProviderData);

  getSpecification(vehicle: Params): Promise<SpecificationCategory[]> {
    const key = `specificationGetSpecification${JSON.stringify(vehicle)}`;
    return this.provider.load('/motor/specificationCategories', vehicle, { key, lifetime: LIST_LIFETIME });
  }

  getSpecificationCategory(vehicle: Params, categoryId: number | string): Promise<SpecificationLine[]> {
    const key = `specificationGetSpecificationCategory${categoryId}${JSON.stringify(vehicle)}`;
    const params = { categoryId: String(categoryId) };
    return this.provider.load('/motor/specificationsByCategory', vehicle, { key, lifetime: LIST_LIFETIME, params });
  }

  getDocumentById(documentId: string, vehicle: Params): Promise<string> {
    return this.provider.loadPicture('specificationGetDocumentById', 'Specifications', documentId, vehicle);
  }
}
