import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';
import { LocalStorageService } from '#core/storage/local-storage.service';

const SHORTEST = 3;

@Injectable({ providedIn: 'root' })
export class EstimateService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);

  /** The first word typed, alone and with each text of the labor catalog that goes on from it. */
  async getEstimateKeywords(text: string): Promise<string[]> {
    if (text.length < SHORTEST) return [];
    const params = { searchTerm: encodeURIComponent(text), language: this.storage.getLanguage() };
    const endings = await this.http.get<string[] | null>('/estimate/catalog/searchCatalogsDescription', { params });
    const [firstWord] = text.match(/\S+/) ?? [''];
    return endings?.length ? [firstWord, ...endings.map((ending) => `${firstWord} ${ending}`)] : [];
  }
}
