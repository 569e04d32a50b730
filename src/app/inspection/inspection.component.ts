import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, DestroyRef, effect, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { OwnerService } from '#core/clients/owner.service';
import { RepairService } from '#core/clients/repair.service';
import { ShopService } from '#core/clients/shop.service';
import { WorkerService } from '#core/clients/worker.service';
import { Documents } from '#core/device/documents';
import { difference } from '#core/edited';
import { Delivery } from '#core/http/delivery';
import { Moment } from '#core/moment';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { BodyDamage, InspectionSide } from '#model/inspection';
import { MARKER_TYPES, VEHICLE_BODY_SCHEMES } from '#model/inspection-list';
import { personName, vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { DayPipe } from '#shared/controls/day.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { injectWayBack } from '#shared/leaving/way-back';
import { MediaSender } from '#shared/media/media-sender';
import { customersHelp } from '#shared/screen/customers-help';
import { ScreenComponent } from '#shared/screen/screen.component';
import { CheckListComponent } from './check-list/check-list.component';
import { BodySchemeComponent } from './damage/body-scheme.component';
import { DamageStore } from './damage/damage-store';
import { MarkerListComponent } from './damage/marker-list.component';
import type { Point } from './damage/places';
import type { VehicleDamageComponent } from './damage/vehicle-damage.component';
import { InspectionStore } from './inspection-store';

interface InspectionView {
  name: 'inspectionList' | 'markersList';
  next: InspectionView['name'];
  nextCaption: string;
}
const INSPECTION_VIEW: InspectionView = {
  name: 'inspectionList',
  next: 'markersList',
  nextCaption: 'LBL.INSPECTION_TEMPLATE.VIEW.MARKERS_LIST',
};
const MARKERS_VIEW: InspectionView = {
  name: 'markersList',
  next: 'inspectionList',
  nextCaption: 'LBL.INSPECTION_TEMPLATE.VIEW.INSPECTION_REPORT',
};

const loadDamageDialog = () =>
  import('./damage/vehicle-damage.component').then((module) => module.VehicleDamageComponent);

/** A technician inspects the vehicle for one line of its repair. */
@Component({
  selector: 'kvx-inspection',
  imports: [
    BodySchemeComponent,
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    CheckListComponent,
    DayPipe,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MarkerListComponent,
    ScreenComponent,
    TranslatePipe,
  ],
  providers: [DamageStore, InspectionStore, Moment],
  templateUrl: './inspection.component.html',
  styleUrl: './inspection.component.scss',
})
export class InspectionComponent {
  protected readonly store = inject(InspectionStore);
  protected readonly damage = inject(DamageStore);
  private readonly owners = inject(OwnerService);
  private readonly workers = inject(WorkerService);
  private readonly repairs = inject(RepairService);
  private readonly shops = inject(ShopService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly documents = inject(Documents);
  private readonly delivery = inject(Delivery);
  private readonly media = inject(MediaSender);
  private readonly toast = inject(ToastService);
  private readonly goBack = injectWayBack();
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly task = injectTask();
  private readonly screen = inject(DestroyRef);
  private readonly unsaved = injectUnsaved('inspection', {
    isChanged: () => this.store.isChanged(),
    save: () => this.store.save(),
    isAsked: () => this.store.isOver(),
    draft: () => this.store.draft(),
    resume: (draft) => this.store.resume(draft),
  });
  private readonly damageTyped = injectUnsaved('damage', {
    isChanged: () => this.damage.typed().length > 0,
    save: () => this.damage.saveTyped(),
    draft: () => this.damage.typed(),
    resume: (typed) => this.damage.resume(typed),
  });

  private readonly vehicleId = Number(this.route.paramMap.get('vehicleId'));
  private readonly repairItemId = Number(this.route.paramMap.get('repairItemId'));
  protected readonly videoHelpButtons = customersHelp;
  protected readonly currentView = signal(INSPECTION_VIEW);
  protected readonly isMarkersView = computed(() => this.currentView() === MARKERS_VIEW);
  protected readonly isLoaded = signal(false);

  /** The visit: it tells whose the car was then. */
  private readonly visit = injectRead<Repair | undefined, number | undefined>({
    params: this.store.repairId,
    load: (id) => this.repairs.getRepairById(id),
    initial: undefined,
  });
  protected readonly repair = this.visit.value;
  protected readonly currentRepairTitle = computed(() => vehicleName(this.repair()?.vehicle));
  protected readonly subtitle = computed(() => [this.currentRepairTitle(), personName(this.repair()?.owner)]);
  protected readonly schemeName = computed(
    () => VEHICLE_BODY_SCHEMES.find(({ value }) => value === this.damage.scheme())?.name ?? '',
  );

  constructor() {
    effect(() => this.store.isOver.set(isFinished(this.repair())));
    this.screen.onDestroy(() => this.store.forget());
    void this.open();
  }

  protected async open(): Promise<void> {
    void this.task.run(() => this.checkTemplates());
    await Promise.all([this.load(), this.damage.open(this.vehicleId)]);
    this.damageTyped.resume();
    if (this.route.queryParamMap.get('marker')) this.show('markersList');
    // Pins are looked at where there may be no network.
    await loadDamageDialog().catch(() => undefined);
  }

  protected async load(): Promise<void> {
    this.isLoaded.set(false);
    await this.store.open(this.vehicleId, this.repairItemId);
    this.isLoaded.set(true);
    this.unsaved.resume();
  }

  private async checkTemplates(): Promise<void> {
    const templates = await this.shops.getInspectionTemplates(this.storage.getShopId(), true);
    if (!templates.length) this.toast.errorPopup('Please, create at least one inspection template first.');
  }

  protected show(name: InspectionView['name']): void {
    this.currentView.set(name === 'markersList' ? MARKERS_VIEW : INSPECTION_VIEW);
    scrollTo({ top: 0 });
  }

  // The inspection

  private isReturning = false;

  protected async saveVehicleInspection(): Promise<boolean> {
    const isSaved = await this.store.save();
    if (isSaved) this.toast.successPopup('Inspection save');
    // It was taken up again for that.
    if (isSaved && isFinished(this.repair())) this.visit.reload();
    return isSaved;
  }

  /** However often it is pressed, it leads one step back; whoever has left meanwhile stays where they are. */
  protected async saveAndReturnVehicleInspection(): Promise<void> {
    if (this.isReturning) return;
    this.isReturning = true;
    // Something else may keep its user here, who goes on then.
    if ((await this.saveVehicleInspection()) && (await this.unsaved.mayLeave())) this.goBack();
    else this.isReturning = false;
  }

  protected async emailInspection(to: 'o' | 'w'): Promise<void> {
    const record = this.store.record();
    if (!record || !(await this.isReady())) return;
    const client = to === 'o' ? this.owners : this.workers;
    if (await this.task.run(() => client.sendInspection(record.id))) {
      this.toast.successPopup('Email has been sucessfully sent');
    }
  }

  /** For a paper, with all that was typed and photographed here. */
  private async isReady(): Promise<boolean> {
    const isSaved = await this.unsaved.bringIn(true);
    if (isSaved) await this.media.settled();
    return isSaved;
  }

  protected openInspection(): void {
    const record = this.store.record();
    if (record) void this.documents.download(this.workers.exportInspection(record.id), this.isReady());
  }

  protected printInspection(): void {
    const record = this.store.record();
    if (!record) return;
    const isAsked = this.unsaved.mayAsk();
    void this.documents.open(this.workers.exportInspection(record.id), this.isReady(), isAsked);
  }

  // Damage

  private isPlacing = false;

  /** Until its dialog is there, another tap is the same one. */
  protected async imageClick({ side, point }: { side: InspectionSide; point: Point }): Promise<void> {
    if (this.isPlacing) return;
    this.isPlacing = true;
    await this.markerClick(this.damage.add(side, point));
    this.isPlacing = false;
  }

  protected async markerClick(marker: BodyDamage): Promise<void> {
    const { damage, screen } = this;
    const inputs = { marker: { ...marker, ...damage.left.get(marker.id) }, vehicleId: this.vehicleId };
    const ref = await this.task.run(() =>
      this.dialogs.show<VehicleDamageComponent, boolean>(loadDamageDialog, { inputs, size: 'modal-md', screen }),
    );
    if (!ref?.componentInstance) return;
    damage.edited.set(inputs.marker);
    ref.componentInstance.marker.subscribe((changed) => damage.edited.set(changed));
    ref.closed.subscribe((isOver) => {
      if (isOver) damage.left.delete(marker.id);
      else damage.left.set(marker.id, difference(marker, damage.edited()!));
      damage.edited.set(null);
    });
    ref.componentInstance.saveMarker.subscribe(async ({ marker: changed, action }) => {
      ref.componentRef!.setInput('isSaving', true);
      const work = action === 'edit' ? damage.save(changed, marker) : damage.remove(changed);
      // What waits for the line is safe.
      ref.close(await Promise.race([work, this.delivery.whenHeldUp()]));
    });
    void damage.idOf(marker.id).then((recordId) => {
      if (recordId) ref.componentRef?.setInput('recordId', recordId);
      else ref.close(true);
    });
  }

  protected async removeMarkerModal(marker: BodyDamage): Promise<void> {
    const type = MARKER_TYPES.find(({ value }) => value === marker.pointType);
    await this.dialogs.open(
      () => import('#shared/message/remove-dialog.component').then((module) => module.RemoveDialogComponent),
      {
        inputs: {
          title: 'LBL.REMOVE_INSPECTION_MARKER_DIALOG.TITLE',
          facts: [
            { label: 'LBL.REMOVE_INSPECTION_MARKER_DIALOG.DESCR', value: marker.description ?? '' },
            { label: 'LBL.REMOVE_INSPECTION_MARKER_DIALOG.TYPE', value: type?.name ?? '' },
          ],
          remove: () => this.damage.remove(marker),
        },
      },
    );
  }

  protected async selectSubModelImageOpenModal(): Promise<void> {
    const ref = await this.task.run(() =>
      this.dialogs.show(
        () => import('./damage/select-vehicle.component').then((module) => module.SelectVehicleComponent),
        { inputs: { selectVehicleDataForModal: this.damage.scheme() }, size: 'modal-sm' },
      ),
    );
    ref?.componentInstance?.selectedVehicleTypeData.subscribe(async (scheme) => {
      if (await this.damage.chooseScheme(scheme)) ref.close();
    });
  }
}
