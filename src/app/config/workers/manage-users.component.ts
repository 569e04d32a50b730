import { Component, computed, inject } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { WorkerService } from '#core/clients/worker.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectPhoneText } from '#core/phone/phone-text';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { AppSection, PermissionAction, type Worker } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { openWorkFacts } from '../open-work';

/** Everybody who works with the client in this shop. */
@Component({
  selector: 'kvx-manage-users',
  imports: [
    EmptyComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PhonePipe,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './manage-users.component.html',
  styleUrl: './manage-users.component.scss',
})
export class ManageUsersComponent {
  private readonly workerService = inject(WorkerService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly references = inject(ReferenceService);
  private readonly phoneText = injectPhoneText();
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly workers = injectRead<Worker[] | null, boolean>({
    params: () => true,
    load: () => this.workerService.getWorkers(),
    isKept: true,
    initial: null,
  });
  private readonly me = computed(() => this.workers.value()?.find(({ id }) => id === this.storage.getWorker()?.id));
  protected readonly isManager = computed(() => ['MANAGER', 'ADMIN'].includes(this.me()?.role ?? ''));
  protected readonly rows = computed(() => {
    // Named anew in another language.
    this.translate.translateRef('LBL.CONF.TECH');
    const roles = this.references.getReferences('LBL.ROLES');
    return this.workers.value()?.map((worker) => ({
      worker,
      isMe: worker.id === this.me()?.id || (!!worker.phone && worker.phone === this.me()?.phone),
      roleTranslate: roles.find(({ code }) => code === worker.role)?.label ?? '',
    }));
  });
  protected readonly isLoading = computed(() => this.workers.loading() || this.task.loading());

  protected mayEdit(): boolean {
    return this.isManager() && this.permissions.has(AppSection.CONFIGURATIONS, PermissionAction.UPDATE);
  }

  /** Tells whoever lacks the right. */
  protected refuse(): void {
    this.permissions.canUpdate(AppSection.CONFIGURATIONS);
  }

  /** The editor reads it as it opens, in another tab too. */
  protected keepMode(isEditing: boolean): void {
    this.storage.save('editPermission', isEditing);
  }

  protected async addTech(): Promise<void> {
    if (!this.permissions.canCreate(AppSection.CONFIGURATIONS)) return;
    this.keepMode(true);
    await this.router.navigate(['/main/configs/edit-worker', 'new']);
  }

  protected async remove(removableWorker: Worker): Promise<void> {
    if (!this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    const { id, nameFirst, nameLast, phone, email } = removableWorker;
    const work = await this.task.run(() => this.workerService.getOpenWork(id));
    if (!work) return;
    await this.dialogs.open(
      () => import('#shared/message/remove-dialog.component').then((module) => module.RemoveDialogComponent),
      {
        size: 'modal-sm',
        inputs: {
          title: 'LBL.REMOVE_WORKER_DIALOG.TITLE',
          facts: [
            { label: 'LBL.REMOVE_WORKER_DIALOG.FIRST_NAME', value: nameFirst },
            { label: 'LBL.REMOVE_WORKER_DIALOG.LAST_NAME', value: nameLast },
            { label: 'LBL.REMOVE_WORKER_DIALOG.PHONE', value: this.phoneText(phone) },
            { label: 'LBL.REMOVE_WORKER_DIALOG.EMAIL', value: email },
            ...openWorkFacts(work, this.translate),
          ],
          remove: () => this.delete(id),
        },
      },
    );
  }

  private async delete(id: number): Promise<boolean> {
    const isGone = await this.task.run(() => this.workerService.deleteWorker(id));
    this.workers.reload();
    return !!isGone;
  }
}
