import { Component, computed, inject, signal } from '@angular/core';
import { DeviceDataService } from '#core/clients/device-data.service';
import { PlatformService } from '#core/device/platform.service';
import { BluetoothService, succeeds } from '#core/obd/bluetooth.service';
import { DiagnosticService, isObdError } from '#core/obd/diagnostic.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { ObdDeviceEntry } from '#core/storage/records';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { DeviceInfo } from '#model/device';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MessageModalService } from '#shared/message/message-modal.service';

const LABELS = 'LBL.DIAGNOSTIC_CONNECT';
type State = 'CONNECTING' | 'CONNECTED' | 'NOT_CONNECTED' | 'NO_BT';

/** The adapters that this device knows. One of them is the default, and is connected whenever this is shown. */
@Component({
  selector: 'kvx-select-bluetooth-device',
  imports: [
    CheckboxSliderComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    TranslatePipe,
  ],
  templateUrl: './select-bluetooth-device.component.html',
  styleUrl: './select-bluetooth-device.component.scss',
})
export class SelectBluetoothDeviceComponent {
  private readonly bluetooth = inject(BluetoothService);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly devices = inject(DeviceDataService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly messages = inject(MessageModalService);

  protected readonly deviceList = signal(this.storage.get('deviceList') ?? []);
  /** Of the default adapter; all others are not connected. */
  private readonly state = signal<State>('NOT_CONNECTED');
  /** The entry whose name is being changed. */
  protected readonly edited = signal('');
  protected readonly search = injectTask();
  private readonly reporting = injectTask();
  protected readonly isConnecting = computed(() => this.state() === 'CONNECTING');

  constructor() {
    void this.connectDefaultDevice();
  }

  protected stateOf({ isDefault }: ObdDeviceEntry): State {
    return isDefault || this.state() === 'NO_BT' ? this.state() : 'NOT_CONNECTED';
  }

  private text(name: string): string {
    return this.translate.translateRef(`${LABELS}.${name}`);
  }

  private change(entries: ObdDeviceEntry[]): void {
    this.deviceList.set(entries);
    this.storage.save('deviceList', entries);
  }

  private async connectDefaultDevice(): Promise<void> {
    if (!(await succeeds(this.bluetooth.initialize()))) return this.toast.errorPopup(this.text('TURN_ON_BLUETOOTH'));
    const entry = this.deviceList().find(({ isDefault }) => isDefault);
    if (!entry) {
      const isEmpty = !this.deviceList().length;
      const content = `${this.text('NO_DEFAULT_OBD')}<br>${this.text(isEmpty ? 'SEARCH_SETTINGS' : 'SELECT_LIST')}`;
      if (isEmpty) this.messages.warning('LBL.REPAIR.WARNING', content);
      else this.messages.info('LBL.MAIN.INFO', content);
      return;
    }
    this.change([entry, ...this.deviceList().filter((other) => other !== entry)]);
    this.state.set('CONNECTING');
    this.state.set((await succeeds(this.bluetooth.isConnected())) ? 'CONNECTED' : 'NOT_CONNECTED');
  }

  protected async searchDevices(): Promise<void> {
    const found = await this.search.run(() => this.bluetooth.getDevices());
    if (!found) return;
    if (!found.length) {
      const isIos = this.platform.isIos();
      const key = isIos ? 'LBL.DIAGNOSTIC.NO_DEVICE_DETECTED' : 'LBL.DIAGNOSTIC.PLEASE_PAIR';
      this.toast.errorPopup(this.translate.translateRef(key));
      if (!isIos) this.bluetooth.showSettings();
      return;
    }
    const known = this.deviceList();
    const added = found
      .filter(({ id }) => !known.some((entry) => entry.id === id))
      .map(({ id, name }) => ({ id, name: `${name} - ${id.slice(-2)}`, isDefault: false }));
    this.change([...known, ...added]);
  }

  /** Only one of them can be connected. */
  protected async changeDefault({ id, name }: ObdDeviceEntry, isDefault: boolean): Promise<void> {
    const mark = (isMarked: boolean) =>
      this.change(this.deviceList().map((entry) => ({ ...entry, isDefault: isMarked && entry.id === id })));
    mark(isDefault);
    if (!isDefault) {
      await succeeds(this.bluetooth.disconnect());
      this.state.set('NOT_CONNECTED');
      return this.updateObdConnectionStatus('');
    }
    this.state.set('CONNECTING');
    if (!(await succeeds(this.bluetooth.initialize()))) {
      mark(false);
      this.state.set('NO_BT');
      return this.toast.errorPopup(this.translate.translateRef('LBL.DIAGNOSTIC.BLUETOOTH_DISABLED'));
    }
    const failure = await this.connect(name, id).then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    if (failure) {
      console.error(failure.error);
      mark(false);
      this.state.set('NOT_CONNECTED');
      const reason = isObdError(failure.error) ? `. ${this.toast.errorText(failure.error)}` : '';
      return this.toast.errorPopup(`Could not connect to ${name}${reason}`);
    }
    this.state.set('CONNECTED');
    this.toast.successPopup(`${name} ${this.text('CONNECTED')}`);
    await this.updateObdConnectionStatus(name);
  }

  private async connect(name: string, id: string): Promise<void> {
    await this.bluetooth.disconnect();
    await this.bluetooth.connect(name, id);
    await this.diagnostics.configureOBD();
  }

  /** The settings in a browser show which device has an adapter. */
  private async updateObdConnectionStatus(statusObd: string): Promise<void> {
    const device = { ...this.storage.getDeviceInfoValue(), statusObd } as DeviceInfo;
    this.storage.setDeviceInfoValue(device);
    await this.reporting.run(() => this.devices.updateDeviceInfo(device));
  }

  protected deleteDevice(id: string): void {
    this.change(this.deviceList().filter((entry) => entry.id !== id));
  }

  protected updateDevice(id: string, name: string): void {
    this.edited.set('');
    if (name) this.change(this.deviceList().map((entry) => (entry.id === id ? { ...entry, name } : entry)));
  }
}
