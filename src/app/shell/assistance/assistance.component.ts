import { Component, computed, inject, output, signal } from '@angular/core';
import { ShopService } from '#core/clients/shop.service';
import { PermissionService } from '#core/permission/permission.service';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { StepsService } from '#core/tour/steps.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { emptyRepairFilter } from '#model/shop';
import { AppSection, PermissionAction } from '#model/worker';
import { IconComponent } from '#shared/icon/icon.component';
import { ConfirmService } from '#shared/message/confirm.service';
import { ASSISTANCE_GROUPS, type AssistanceGroup } from './assistance-groups';

/** The guided tours to choose from, and their videos. Who needs them no longer hides them for good. */
@Component({
  selector: 'kvx-assistance',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './assistance.component.html',
  styleUrl: './assistance.component.scss',
})
export class AssistanceComponent {
  readonly hideAssistance = output();
  protected readonly help = inject(StepsService);
  private readonly confirm = inject(ConfirmService);
  private readonly storage = inject(LocalStorageService);
  private readonly shops = inject(ShopService);
  private readonly permissions = inject(PermissionService);

  protected readonly site = AppConstants.SITE_URL;
  protected readonly opened = signal<AssistanceGroup | null>(null);
  /** Until the shop is known to have an unfinished repair. */
  private readonly hideByDefault = signal(true);
  protected readonly assistances = computed(() =>
    ASSISTANCE_GROUPS.map((group) => ({
      group,
      paths: group.paths.filter(
        ({ shouldHide, into = [] }) => !(shouldHide && this.hideByDefault()) && into.every((area) => this.isOpen(area)),
      ),
    })).filter(({ paths }) => paths.length),
  );

  constructor() {
    void this.getRepairs();
  }

  protected async openConfirmModal(): Promise<void> {
    if (!(await this.confirm.confirm('Warning', 'Do you want to hide Assistance?'))) return;
    this.storage.setAssistanceHideData(true);
    this.hideAssistance.emit();
  }

  private isOpen(area: AppSection): boolean {
    return this.permissions.has(area, PermissionAction.READ);
  }

  private async getRepairs(): Promise<void> {
    if (!this.isOpen(AppSection.QUOTAS_AND_REPAIRS)) return;
    const filter = { ...emptyRepairFilter(), repairWorker: 'D' };
    // Without an answer the other tours are offered.
    const repairs = await this.shops.getFilteredRepairs(filter, 1, 0).catch(() => []);
    this.hideByDefault.set(!repairs?.length);
  }
}
