import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { lineKeyword } from '#model/line-kinds';
import type { RepairItem } from '#model/repair';
import { isQuote } from '#model/repair-status';
import { NO_VEHICLE_NAME } from '#shared/parts/part-search';
import { RepairStore } from '#shared/repair/repair-store';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { NewLineStore } from './new-line-store';
import { fieldsOf } from './rules/line-form';

/** From a line to the screen that fills it, which finds there what it is about. */
@Injectable()
export class LineRoads {
  private readonly repair = inject(RepairStore);
  private readonly newLine = inject(NewLineStore);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly documents = inject(DocumentSearch);
  private readonly orders = inject(RepairService);

  private get about() {
    const { id, vehicleId } = this.repair.repair()!;
    return { repairId: id, vehicleId, ownerId: this.repair.owner()?.id };
  }

  // A line that was saved

  goToPartSelection(item: RepairItem): Promise<boolean> {
    return this.leaveForParts('partSelection', item, lineKeyword(item));
  }

  goToInventory(item: RepairItem): Promise<boolean> {
    return this.leaveForParts('partRepairItem', item, lineKeyword(item), { source: 'INVENTORY', vehicle: null });
  }

  private leaveForParts(screen: string, item: RepairItem, searchByDescription: string, more = {}): Promise<boolean> {
    this.storage.setPartParams({
      isFromRepair: true,
      isFromOrder: false,
      searchByDescription,
      vehicleName: NO_VEHICLE_NAME,
      ...this.about,
      ...more,
      item,
    });
    return this.router.navigate(['/main', screen]);
  }

  navigateToLaborEstimate(item: RepairItem, isReadOnly = false): Promise<boolean> {
    return this.leaveForEstimate(item, item.workDescription.split('/')[0], isReadOnly);
  }

  private leaveForEstimate(item: RepairItem | null, search: string, isReadOnly = false): Promise<boolean> {
    const { repairId, vehicleId } = this.about;
    this.storage.setEstimateParams({
      isReadOnly,
      repairId: item?.repairId ?? null,
      repairItemId: item?.id ?? null,
      laborId: item?.laborId ? String(item.laborId) : null,
      maintenanceId: item?.maintenanceId ? String(item.maintenanceId) : null,
      vehicleId,
      search,
      concernId: item ? item.concernId : this.newLine.concernId(),
    });
    return this.router.navigate(['/main/laborEstimate', repairId, vehicleId]);
  }

  /** Of a reading the line only says that there was one. */
  async goTechDocObd({ id, workDescription }: RepairItem): Promise<boolean> {
    const { vehicleId } = this.about;
    const reading = await this.orders.findDiagnosticByRepairItem(id).catch(() => null);
    const codes = [reading?.current, reading?.pending, reading?.permanent].flatMap((list) => list ?? []);
    const keyword = reading?.id ? [...new Set(codes.map(({ code }) => code))].join(' ') : workDescription;
    return this.documents.open('TROUBLE_CODES', { keyword, vehicleId });
  }

  // The new line, whose text goes along

  searchPart(): Promise<boolean> {
    const form = this.newLine.form();
    this.storage.setPartParams({
      isFromRepair: true,
      repairItem: null,
      searchByDescription: form.workDescription,
      isQuota: isQuote(this.repair.repair()!),
      ...this.about,
      item: { ...fieldsOf(form), type: 'P', repairId: this.about.repairId, concernId: this.newLine.concernId() },
    });
    return this.newLine.handOver(() => this.router.navigate(['/main/partSelection']));
  }

  estimateLabor(): Promise<boolean> {
    return this.newLine.handOver(() => this.leaveForEstimate(null, this.newLine.form().workDescription));
  }
}
