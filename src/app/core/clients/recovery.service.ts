import { inject, Injectable } from '@angular/core';
import type { PageQuery } from '#model/page';
import type { DeletedRecord, RecoveryFilter, RecoveryRecordType } from '#model/recovery';
import { HttpService } from '../http/http.service';

/** What was deleted: a kept copy of each record. */
@Injectable({ providedIn: 'root' })
export class RecoveryService {
  private readonly http = inject(HttpService);

  getFilterByType(): Promise<RecoveryRecordType[]> {
    return this.http.get('/recovery/filter/options/recordType');
  }

  getRecoveryList(filter: RecoveryFilter, page: PageQuery): Promise<DeletedRecord[]> {
    return this.http.ask('/recovery/filter', filter, { params: page });
  }

  recoverById(id: number): Promise<unknown> {
    return this.http.get(`/recovery/${id}/recover`, { isWrite: true });
  }

  /** What was deleted a moment ago, by the id that it had. */
  bringBack(tableName: string, id: number): Promise<unknown> {
    return this.http.post('/recovery/latest', { tableName, id });
  }

  deleteRecovery(id: number): Promise<unknown> {
    return this.http.delete(`/recovery/${id}/deleteForever`);
  }
}
