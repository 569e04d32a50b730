import { inject, Injectable, Injector } from '@angular/core';
import { AppSection, PermissionAction, type WorkerPermission } from '#model/worker';
import { HttpService } from '../http/http.service';
import { LocalStorageService } from '../storage/local-storage.service';
import { ToastService } from '../toast/toast.service';

type Action = (typeof PermissionAction)[keyof typeof PermissionAction];

const forOthers: Partial<Record<Action, Action>> = {
  [PermissionAction.READ]: PermissionAction.READ_NON_MANAGER,
  [PermissionAction.CREATE]: PermissionAction.CREATE_NON_MANAGER,
  [PermissionAction.UPDATE]: PermissionAction.UPDATE_NON_MANAGER,
  [PermissionAction.DELETE]: PermissionAction.DELETE_NON_MANAGER,
};

/** What the signed-in worker may do. Another worker's records have rights of their own. */
@Injectable({ providedIn: 'root' })
export class PermissionService {
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);
  private readonly injector = inject(Injector);
  private isAsking = false;

  canRead(section: AppSection, recordWorkerId?: number | null): boolean {
    return this.hasPermission(section, PermissionAction.READ, recordWorkerId);
  }

  canCreate(section: AppSection, recordWorkerId?: number | null): boolean {
    return this.hasPermission(section, PermissionAction.CREATE, recordWorkerId);
  }

  canUpdate(section: AppSection, recordWorkerId?: number | null): boolean {
    return this.hasPermission(section, PermissionAction.UPDATE, recordWorkerId);
  }

  canDelete(section: AppSection, recordWorkerId?: number | null): boolean {
    return this.hasPermission(section, PermissionAction.DELETE, recordWorkerId);
  }

  /** A refusal by an entry is told; a section without an entry is refused silently. */
  hasPermission(section: AppSection, action: Action, recordWorkerId?: number | null): boolean {
    const entry = this.entryOf(section);
    const allowed = this.has(section, action, recordWorkerId);
    if (entry && !allowed) {
      this.toast.warningToast('PERMISSION.ERROR.ACCESS_DENIED', 'PERMISSION.ERROR.ACCESS_DENIED_DESCRIPTION');
    }
    if (!allowed) void this.readAnew();
    return allowed;
  }

  /** For the next try: a manager may have given the right since. */
  private async readAnew(): Promise<void> {
    const id = this.storage.getWorker()?.id;
    if (!id || this.isAsking) return;
    this.isAsking = true;
    const path = `/worker_permission/${id}`;
    const list = await this.injector
      .get(HttpService)
      .get<WorkerPermission[]>(path, { noErrorHandler: true })
      .catch(() => null);
    if (list && this.storage.getWorker()?.id === id) this.storage.setPermissions(list);
    this.isAsking = false;
  }

  /** For what the client does by itself, or offers only to those who may. */
  has(section: AppSection, action: Action, recordWorkerId?: number | null): boolean {
    const entry = this.entryOf(section);
    const isOthers = recordWorkerId && recordWorkerId !== entry?.workerId;
    return entry?.[(isOthers && forOthers[action]) || action] === 'y';
  }

  /** Technicians have rights on the settings for their inspections alone: without reading them they change none. */
  hasSettings(): boolean {
    const may = (action: Action) => this.has(AppSection.CONFIGURATIONS, action);
    return may(PermissionAction.READ) && may(PermissionAction.UPDATE);
  }

  private entryOf(section: AppSection): WorkerPermission | undefined {
    const list: unknown = this.storage.getPermissions();
    if (!Array.isArray(list)) return undefined;
    return (list as WorkerPermission[]).find((permission) => permission?.appSection === section);
  }
}
