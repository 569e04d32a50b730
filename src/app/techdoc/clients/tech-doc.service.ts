import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';

@Injectable({ providedIn: 'root' })
export class TechDocService {
  private readonly http = inject(HttpService);

  /** Whether the shop may use the data provider. */
  async validate(): Promise<boolean> {
    return (await this.http.get('/motor/validate', { responseType: 'text' })) === 'true';
  }
}
