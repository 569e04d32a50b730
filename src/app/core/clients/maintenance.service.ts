import { inject, Injectable } from '@angular/core';
import type { MaintenanceRepair, MaintenanceRepairUpdate, NewMaintenanceRepair } from '#model/maintenance';
import type { RepairItem } from '#model/repair';
import { formatDistance } from '../distance';
import { HttpService } from '../http/http.service';
import { LocalStorageService } from '../storage/local-storage.service';
import { TranslateService } from '../translate/translate.service';
import { groupTitle, intervalText, type MaintenanceGroup } from './maintenance-texts';
import { StockLists } from './parts-stock-lists';
import { RepairItemService } from './repair-item.service';

/** What maintenance a vehicle had, and the texts of what it needs. */
@Injectable({ providedIn: 'root' })
export class MaintenanceService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly repairItemService = inject(RepairItemService);
  private readonly stock = inject(StockLists);

  getMaintenanceRepairs(vehicleId: number): Promise<MaintenanceRepair[]> {
    return this.http.get(`/repair/maintenanceRepairs/${vehicleId}`);
  }

  // Repairs that only record maintenance

  createFictitiousRepair(request: NewMaintenanceRepair): Promise<MaintenanceRepair> {
    return this.http.post('/repair/maintenance', request);
  }

  updateFictitiousRepair(repair: MaintenanceRepairUpdate): Promise<MaintenanceRepair> {
    const { id, vehicleId, shopId, workerId, description } = repair;
    const { timeStarted, timeEnded, status, odometer, maintenanceMileage } = repair;
    return this.http.put('/repair/maintenance', {
      id,
      vehicleId,
      shopId,
      workerId,
      description,
      timeStarted,
      timeEnded,
      status,
      odometer,
      maintenanceMileage,
    });
  }

  /** Its lines go with it, and may give parts back to the stock. */
  deleteFictitiousRepair(id: number): Promise<unknown> {
    return this.stock.changedBy(this.http.delete(`/repair/maintenance/${id}`));
  }

  /** The lines carry the repair. */
  createRepairItemsByMaintenance(_repairId: number, items: Partial<RepairItem>[]): Promise<RepairItem[]> {
    return this.repairItemService.addRepairItems(items);
  }

  // Texts

  transform(value: unknown, toMiles = false): string {
    return formatDistance(value, this.storage.getDistanceUnit(), toMiles);
  }

  getTitleOfOperationGroup(group: MaintenanceGroup, mode: string): string {
    const maintenance = this.translate.translateRef('LBL.ESTIMATE.MAINTENANCE');
    return groupTitle(group, mode, this.storage.getDistanceUnit(), maintenance);
  }

  getMileageOrMonthDescription(group: Partial<MaintenanceGroup>, every = false): string {
    return intervalText(group, every, this.storage.getDistanceUnit());
  }

  /** Explains each frequency, by its code. */
  get textByFrequency(): string[] {
    const codes = [1, 2, 3, 4, 5, 6, 7, 8, 9];
    return ['', ...codes.map((code) => this.translate.translateRef(`LBL.MAINTENANCE.FREQ_${code}`))];
  }
}
