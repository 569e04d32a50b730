import { Component, computed, inject, signal } from '@angular/core';
import { disabled, form, FormField, required } from '@angular/forms/signals';
import { ActivatedRoute } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { WorkerService } from '#core/clients/worker.service';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { phoneDigits, withEitherCode } from '#core/phone/phone-format';
import { injectRead } from '#core/read';
import { type Draft, Saving } from '#core/saving';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { ReferenceService } from '#core/translate/reference.service';
import type { Country } from '#model/country';
import { AppSection, RolePreset, type Worker, type WorkerPermission } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { markRefused } from '#shared/controls/mark-refused';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { WayHere } from '#shared/leaving/back-to.directive';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { MessageModalService } from '#shared/message/message-modal.service';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { wholePhone } from '#shared/phone/whole-phone';
import { workerEmail } from '../email-rule';
import { PermissionMatrixComponent } from './permission-matrix.component';
import { changesOf, type PermissionChanges, type PermissionsTable, tableOf, withChanges } from './permission-table';

type WorkerForm = Pick<Worker, 'nameFirst' | 'nameLast' | 'role' | 'phone' | 'email'>;

const NEW_WORKER: WorkerForm = { nameFirst: '', nameLast: '', role: '', phone: '', email: '' };
/** The server keeps the rights of a role under the number of a worker that stands for it. */
const roleValue: Readonly<Record<string, RolePreset>> = {
  Administrator: RolePreset.ADMINISTRATOR,
  Technician: RolePreset.TECHNICIAN,
  Manager: RolePreset.MANAGER,
  'Other users': RolePreset.OTHER,
};

/** One worker: how to reach them, how they sign in, and what they may do. */
@Component({
  selector: 'kvx-edit-worker',
  imports: [
    EmptyComponent,
    FieldComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PermissionMatrixComponent,
    PhoneInputComponent,
  ],
  templateUrl: './edit-worker.component.html',
  styleUrl: './edit-worker.component.scss',
})
export class EditWorkerComponent {
  private readonly workerService = inject(WorkerService);
  private readonly shopService = inject(ShopService);
  private readonly permissions = inject(PermissionService);
  private readonly references = inject(ReferenceService);
  private readonly storage = inject(LocalStorageService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);
  private readonly way = inject(WayHere);
  private readonly task = injectTask();

  private readonly editWorkerId = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? 'new';
  protected readonly isNew = this.editWorkerId === 'new';
  protected readonly editPermission = this.storage.get('editPermission') === true;
  protected readonly roles = this.roleList();

  private readonly record = new Saving<Worker, WorkerForm>(
    {
      read: ({ nameFirst, nameLast, role, phone, email }) => ({
        nameFirst,
        nameLast,
        role,
        phone: phone ?? '',
        email: email ?? '',
      }),
      create: (worker, write) =>
        this.workerService.createWorker(
          { ...worker, ...this.phoneOf(worker), shopId: this.storage.getShopId() },
          write,
        ),
      update: ({ id }, changes, write) =>
        this.workerService.updateWorker({ ...changes, ...this.phoneOf(changes), id }, write),
      blamed: { PHONE_TAKEN: 'phone', PHONE_ELSEWHERE: 'phone', EMAIL_TAKEN: 'email', EMAIL_ELSEWHERE: 'email' },
    },
    NEW_WORKER,
  );
  protected readonly worker = this.record.stored;
  protected readonly workerForm = form(this.record.form.value, (path) => {
    disabled(path, () => !this.editPermission);
    required(path.nameFirst);
    required(path.nameLast);
    // Nobody gets rights that nobody has chosen.
    required(path.role, { when: () => this.isNew });
    workerEmail(path.email, () => this.worker()?.email);
    wholePhone(path.phone, () => this.worker()?.phone);
    markRefused(path, this.record);
  });

  /** As the worker had them when the screen opened. */
  private entries: WorkerPermission[] = [];
  private readonly loadedPermissions = signal<PermissionsTable>({});
  protected readonly permissionsTable = signal(this.loadedPermissions());
  private readonly chosenRole = signal('');

  protected readonly country = signal<Country | undefined>(undefined);
  /** A phone of another country is shown as it is. */
  protected readonly showCode = computed(() => {
    const phone = this.worker()?.phone;
    return !phone || phone.startsWith(this.country()?.phoneCode ?? '');
  });

  protected readonly isSendBtnDisabled = signal(false);
  protected readonly isSaving = this.task.loading;

  private readonly unsaved = injectUnsaved('worker', {
    isChanged: () => this.editPermission && this.isChanged(),
    // Rights are given by the button alone.
    save: this.task.ended,
    draft: () => ({ worker: this.record.draft(), permissions: this.changedPermissions() }),
    resume: ({ worker, permissions }: { worker?: Draft<WorkerForm>; permissions: PermissionChanges }) => {
      if (worker) this.record.resume(worker);
      this.permissionsTable.update((table) => withChanges(table, permissions));
    },
  });

  private readonly mayOpen = this.isOpen();
  protected readonly loaded = injectRead<boolean, true | undefined>({
    params: () => this.mayOpen || undefined,
    load: () => this.init(),
    initial: false,
  });

  private isOpen(): boolean {
    const me = this.storage.getWorker()?.id;
    return this.editPermission
      ? this.permissions.canUpdate(AppSection.CONFIGURATIONS, me)
      : this.permissions.canRead(AppSection.CONFIGURATIONS, me);
  }

  /** The last two change places, so that "others" come last. */
  private roleList() {
    const roles = this.references.getReferences('LBL.ROLES');
    return [...roles.slice(0, -2), ...roles.slice(-2).reverse()];
  }

  private async init(): Promise<boolean> {
    const [countries, worker] = await Promise.all([
      this.shopService.getCountryList(),
      this.isNew ? null : this.workerService.getWorkerById(Number(this.editWorkerId)),
    ]);
    this.country.set(countries.find(({ code }) => code === this.storage.getCountry()));
    await this.record.show(worker);
    if (worker) await this.getPermissions();
    this.unsaved.resume();
    if (this.isNew) setTimeout(() => this.workerForm.nameFirst().focusBoundControl());
    return true;
  }

  private phoneOf({ phone }: Partial<WorkerForm>): Partial<WorkerForm> {
    if (phone === undefined) return {};
    return {
      phone: this.showCode() ? phoneDigits(phone) : withEitherCode(phone, this.worker()!.phone, this.country()),
    };
  }

  private async getPermissions(): Promise<void> {
    this.entries = await this.workerService.getWorkerConfigPermissions(this.worker()!.id);
    const table = tableOf(this.entries);
    this.loadedPermissions.set(table);
    this.permissionsTable.set(table);
  }

  private isChanged(): boolean {
    return this.record.form.isChanged() || this.permissionsTable() !== this.loadedPermissions();
  }

  private changedPermissions(): PermissionChanges {
    return changesOf(this.loadedPermissions(), this.permissionsTable());
  }

  /** The rights that usually go with the role. Its name in English says which, whatever language is shown. */
  protected async changeRole(): Promise<void> {
    if (this.isNew) return;
    const { role } = this.record.form.value();
    this.chosenRole.set(role);
    const label = this.references.getReferences('LBL.ROLES', undefined, 'EN').find(({ code }) => code === role)?.label;
    const preset = roleValue[label ?? ''];
    const entries = preset && (await this.task.run(() => this.workerService.getWorkerConfigPermissions(preset)));
    // Another one may have been chosen meanwhile.
    if (entries && this.chosenRole() === role) this.permissionsTable.set(tableOf(entries));
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    if (this.isSaving()) return;
    this.workerForm().markAsTouched();
    if (this.workerForm().invalid()) return;
    if (!this.isNew && !this.permissions.canUpdate(AppSection.CONFIGURATIONS, this.worker()?.id)) return;
    const permissions = this.permissionsTable();
    const isSaved = await this.task.run(() => this.saveWorker());
    if (!isSaved) return;
    this.loadedPermissions.set(permissions);
    if (!this.worker()?.phone) this.toast.warningToast('Warning', 'LBL.CONF_TECH.NO_PHONE');
    else this.toast.successPopup(this.isNew ? 'LBL.CONF_TECH.WAS_ADDED' : 'LBL.CONF_TECH.WAS_UPDATED');
    // Whoever has typed on meanwhile isn't done.
    if (!this.isChanged()) await this.leave();
  }

  private async saveWorker(): Promise<boolean> {
    try {
      const worker = await this.record.save();
      if (!worker) return false;
    } catch (failure) {
      this.messages.warning('Warning', this.toast.errorText(toApiError(failure)));
      return false;
    }
    if (this.isNew) return true;
    try {
      const changes = this.changedPermissions();
      const entries = this.entries.map(({ id, workerId, appSection }) => ({
        id,
        workerId,
        appSection,
        ...changes[appSection],
      }));
      return (await this.workerService.updateWorkerPermissions(entries, {})) !== undefined;
    } catch (failure) {
      this.messages.error('Error', this.toast.errorText(toApiError(failure)));
      return false;
    }
  }

  /** Whatever was typed and not saved is given up. */
  protected async leave(): Promise<void> {
    await this.record.show(this.worker());
    this.permissionsTable.set(this.loadedPermissions());
    await this.way.returnTo('/main/configs/workers-config');
  }

  /** To where the server knows the worker, not to what is being typed. */
  protected async resendPwd(mediaType: 'SMS' | 'EMAIL'): Promise<void> {
    const { phone, email } = this.worker()!;
    if (!(mediaType === 'SMS' ? phone : email)) return;
    await this.task.run(async () => {
      const isSent = await (mediaType === 'SMS'
        ? this.workerService.sendPasscodeByPhone(phone, mediaType)
        : this.workerService.sendPasscodeByEmail(email, mediaType));
      if (!isSent) return this.toast.errorPopup('LBL.CONFIRM_SHOP_DIALOG.CODE_SENDING_ERROR');
      this.toast.successPopup('LBL.CONFIRM_SHOP_DIALOG.CODE_SENT_SUCCESSFUL');
      this.isSendBtnDisabled.set(true);
    });
  }
}
