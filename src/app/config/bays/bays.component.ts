import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { ShopBayService } from '#core/clients/shop-bay.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { ReferenceEntry } from '#model/reference';
import type { ShopBay } from '#model/shop-bay';
import { AppSection } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectEditedList } from '../edited-list';
import { openWorkFacts } from '../open-work';
import { RowStartDirective } from '../row-start.directive';
import { RowToolsComponent } from '../row-tools.component';

/** The places in the workshop that appointments are booked to. */
@Component({
  selector: 'kvx-bays',
  imports: [
    EmptyComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    RowStartDirective,
    RowToolsComponent,
    TranslatePipe,
  ],
  templateUrl: './bays.component.html',
  styleUrl: '../rows.scss',
})
export class BaysComponent {
  private readonly appointmentsService = inject(ShopBayService);
  private readonly references = inject(ReferenceService);
  private readonly permissions = inject(PermissionService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly task = injectTask();
  private readonly language = inject(LocalStorageService).getLanguage() ?? '';

  protected readonly edit = injectEditedList<ShopBay, Pick<ShopBay, 'type' | 'title'> & { desc: string }>(
    'bay',
    (bay) => ({ type: bay?.type ?? 'B', title: bay?.title ?? '', desc: bay?.desc ?? '' }),
    () => this.appointmentsService.getShopBays(),
  );
  protected readonly bayForm = form(this.edit.value, (path) => required(path.title));
  protected readonly bayTypes = injectRead<ReferenceEntry[], boolean>({
    params: () => true,
    load: async () => {
      const types = await this.references.getReferencesByType('APPOINTMENT.BAY_TYPE', this.language);
      return [...types].sort((one, other) => (one.label < other.label ? -1 : 1));
    },
    initial: [],
  });

  protected async save(): Promise<void> {
    await this.edit.save(this.bayForm().valid(), (form, former, typed) =>
      former
        ? this.appointmentsService.updateShopBay({ id: former.id, ...typed })
        : this.appointmentsService.createShopBay(form),
    );
  }

  protected async remove(bay: ShopBay | null): Promise<void> {
    if (!this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    if (!bay) return this.edit.finishEdit();
    const work = await this.task.run(() => this.appointmentsService.getOpenWork(bay.id!));
    if (!work) return;
    await this.dialogs.open(
      () => import('#shared/message/remove-dialog.component').then((m) => m.RemoveDialogComponent),
      {
        size: 'modal-sm',
        inputs: {
          title: 'LBL.REMOVE_BAY_DIALOG.TITLE',
          facts: [
            { label: 'LBL.REMOVE_BAY_DIALOG.NAME', value: bay.title },
            { label: 'LBL.REMOVE_BAY_DIALOG.DESCRIPTION', value: bay.desc ?? '' },
            { label: 'LBL.REMOVE_BAY_DIALOG.TYPE', value: `APPOINTMENT.BAY_TYPE.${bay.type}` },
            ...openWorkFacts(work, this.translate),
          ],
          remove: () => this.edit.remove(bay, () => this.appointmentsService.removeShopBay(bay.id!)),
        },
      },
    );
  }
}
