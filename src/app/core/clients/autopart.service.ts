import { inject, Injectable } from '@angular/core';
import { PartsService } from './parts.service';

/** What the fields of the parts screens offer while somebody types. A failure offers nothing. */
@Injectable({ providedIn: 'root' })
export class AutopartService {
  private readonly parts = inject(PartsService);

  readonly getManufacturers = (text: string): Promise<string[]> =>
    this.offer(this.parts.callManufacturerByName(text), ({ nameShort, nameFull }) => nameShort || nameFull);

  readonly getSuppliers = (text: string): Promise<string[]> =>
    this.offer(this.parts.callSupplierByName(text), ({ nameFull }) => nameFull);

  getSpecForTypeahead(categoryCode: number | string, text: string): Promise<string[]> {
    return this.offer(this.parts.getSpecificationByCategory(categoryCode, text), (specification) => specification);
  }

  private async offer<T>(answer: Promise<T[] | null>, textOf: (record: T) => string): Promise<string[]> {
    const records = await answer.catch(() => null);
    return (records ?? []).map(textOf);
  }
}
