/*
 * Reads the countries with their phone formats from the server through HttpService and keeps no
 * copy of its own.
 */
import { inject, Injectable } from '@angular/core';
import type { Country } from '#model/country';
import { HttpService } from '../http/http.service';

/** The phone formats of all countries. */
@Injectable({ providedIn: 'root' })
export class PhoneInfoService {
  private readonly http = inject(HttpService);

  getAllPhoneInfo(): Promise<Country[]> {
    return this.http.get('/country/phoneInfo');
  }
}
