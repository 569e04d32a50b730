import { inject, Injectable } from '@angular/core';
import type { ErrorDefinitionGroup, WsErrorDefinition } from '#model/error-log';
import { HttpService } from '../http/http.service';

/** What the error codes of the server's long runs mean. */
@Injectable({ providedIn: 'root' })
export class WsErrorService {
  private readonly http = inject(HttpService);

  getErrors(execType: ErrorDefinitionGroup, code?: string): Promise<WsErrorDefinition[]> {
    return this.http.get('/wsError/filter', { params: { execType, code } });
  }
}
