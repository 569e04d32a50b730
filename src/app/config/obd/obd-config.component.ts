import { Component, inject, linkedSignal } from '@angular/core';
import { DeviceService } from '#core/clients/device.service';
import { ShopService } from '#core/clients/shop.service';
import { PlatformService } from '#core/device/platform.service';
import { BluetoothService } from '#core/obd/bluetooth.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { WorkerDevice } from '#core/storage/records';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ObdPriceTemplate } from '#model/inspection';
import { AppSection, PermissionAction } from '#model/worker';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ObdPriceComponent } from './obd-price.component';
import { SelectBluetoothDeviceComponent } from './select-bluetooth-device.component';

const STORE = 'https://www.amazon.com/s?k=';
const adapters = [
  {
    name: 'Carista Bluetooth OBDII',
    text: 'LBL.DIAGNOSTIC_CONNECT.WE_RECOMMEND',
    systems: 'Android, iOS',
    address: `${STORE}carista+obd2&tag=korvex-20`,
  },
  {
    name: 'BAFX Bluetooth OBDII',
    text: 'LBL.DIAGNOSTIC_CONNECT.ELM327_COMMAND_PROTOCOL',
    systems: 'Android',
    address: `${STORE}bafx+bluetooth+obd2`,
  },
  {
    name: 'Wsiiroon Bluetooth OBDII',
    text: 'LBL.DIAGNOSTIC_CONNECT.ONLY_NEW',
    systems: 'Android, iOS',
    address: `${STORE}wsiiroon+bluetooth+obd2`,
  },
];

/** What reading a vehicle costs, and with which devices it is done. */
@Component({
  selector: 'kvx-obd',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ObdPriceComponent,
    SelectBluetoothDeviceComponent,
    TranslatePipe,
  ],
  templateUrl: './obd-config.component.html',
  styleUrls: ['../rows.scss', './obd-config.component.scss'],
})
export class ObdConfigComponent {
  private readonly shopService = inject(ShopService);
  private readonly deviceService = inject(DeviceService);
  private readonly storage = inject(LocalStorageService);
  private readonly platform = inject(PlatformService);

  protected readonly adapters = adapters;
  protected readonly isDevice = this.platform.isDevice();
  protected readonly isAdapterOffered = inject(BluetoothService).isOffered();
  /** The adapter is a technician's own, prices are not. */
  protected readonly hasPrices = inject(PermissionService).has(AppSection.CONFIGURATIONS, PermissionAction.READ);
  protected readonly currency = this.storage.getCurrency() || '$';
  protected readonly templates = injectRead<ObdPriceTemplate[], boolean | undefined>({
    params: () => this.hasPrices || undefined,
    load: () => this.shopService.getInspectionTemplates(this.storage.getShopId()),
    initial: [],
  });
  protected readonly devices = injectRead<WorkerDevice[], boolean | undefined>({
    params: () => !this.isDevice || undefined,
    load: () => this.loadWorkerDevices(),
    initial: [],
  });
  protected readonly workerDeviceList = linkedSignal(() => this.devices.value());

  /** The default device is this browser's own mark; one without an adapter loses it. */
  private async loadWorkerDevices(): Promise<WorkerDevice[]> {
    const workerId = this.storage.getWorker()?.id;
    const known = this.storage.get('workerDevices') ?? [];
    const found = (await this.deviceService.getWorkerDevices({ appType: 'SHOP-CELL', workerId })) ?? [];
    const devices = found.map((device) => {
      const isDefault = !!device.statusObd && !!known.find(({ id }) => id === device.id)?.isDefault;
      return { ...device, isDefault };
    });
    this.storage.save('workerDevices', devices);
    return devices;
  }

  protected changeDefaultWorkerDevice({ id }: WorkerDevice, isDefault: boolean): void {
    this.workerDeviceList.update((devices) =>
      devices.map((device) => ({ ...device, isDefault: isDefault && device.id === id })),
    );
    this.storage.save('workerDevices', this.workerDeviceList());
  }

  protected openLink(address: string): void {
    this.platform.openOutside(address);
  }
}
