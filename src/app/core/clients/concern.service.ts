import { inject, Injectable } from '@angular/core';
import type { Concern } from '#model/concern';
import { type Changes, HttpService } from '../http/http.service';
import type { WriteOptions } from '../http/request-id';

/** What is wrong with a vehicle, or falls due on it. Callers ask for the right to change the repair first. */
@Injectable({ providedIn: 'root' })
export class ConcernService {
  private readonly http = inject(HttpService);

  createSchedule(concern: Omit<Concern, 'id'>): Promise<Concern> {
    return this.http.post('/schedule', concern);
  }

  /** `repairId`: on whose page. A finished one is taken up again first. */
  updateSchedule(concern: Changes<Concern>, write: WriteOptions, repairId: number): Promise<Concern> {
    return this.http.put('/schedule', concern, { ...write, params: { repairId } });
  }

  deleteSchedule(id: number, repairId: number): Promise<unknown> {
    return this.http.delete(`/schedule/${id}`, { params: { repairId } });
  }
}
