import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { DeviceInfo } from '#model/device';
import { DeviceDataService } from './clients/device-data.service';
import { ShopConfigService } from './clients/shop-config.service';
import { ShopService } from './clients/shop.service';
import { ClientInfoService } from './device/client-info.service';
import { AppCacheService } from './http/app-cache.service';
import { HttpService } from './http/http.service';
import { SIGN_IN_KEYS } from './storage/key-owners';
import { LocalStorageService } from './storage/local-storage.service';
import { TabWorker } from './tab-worker';
import { StepsService } from './tour/steps.service';
import { Unsaved } from './unsaved';
import { ZopimService } from './zopim.service';

/** So many devices of one version say nothing about this one. */
const TOO_MANY_ALIKE = 100;

function hardwareOf(device: DeviceInfo): Partial<DeviceInfo> {
  const { hardware, hardwareBrand, hardwareModel } = device;
  const { screenDiagonal, screenSizeW, screenSizeH, screenResolutionW, screenResolutionH } = device;
  return {
    hardware,
    hardwareBrand,
    hardwareModel,
    screenDiagonal,
    screenSizeW,
    screenSizeH,
    screenResolutionW,
    screenResolutionH,
  };
}

/** Ends a worker's sign-in on this device, and makes the device known to the server. */
@Injectable({ providedIn: 'root' })
export class MainService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly shopService = inject(ShopService);
  private readonly shopConfigService = inject(ShopConfigService);
  private readonly deviceData = inject(DeviceDataService);
  private readonly deviceInfo = inject(ClientInfoService);
  private readonly cacheService = inject(AppCacheService);
  private readonly zopimService = inject(ZopimService);
  private readonly unsaved = inject(Unsaved);
  private readonly tab = inject(TabWorker);
  private readonly steps = inject(StepsService);

  isDataSetted = false;
  private registration: Promise<void> | null = null;

  async logout(skipServerCall = false): Promise<boolean> {
    if (skipServerCall) this.unsaved.keep();
    else {
      // Nobody waits here for a server that may not answer, and it must not end the next one's sign-in.
      const headers = { pubtoken: this.storage.getToken() ?? '' };
      this.http
        .get('/auth/worker/logout', { headers, responseType: 'text', noErrorHandler: true })
        .catch((error: unknown) => console.error(error));
    }
    this.tab.end();
    this.steps.setCloseSteps();
    this.storage.setIsLogout(true);
    SIGN_IN_KEYS.forEach((key) => this.storage.remove(key));
    this.shopService.currentShopValue = null;
    this.shopConfigService.clear();
    this.cacheService.clearCache();
    this.isDataSetted = false;
    this.registration = null;
    this.storage.save('oldDeviceInfo', this.storage.getDeviceInfoValue());
    this.storage.remove('deviceInfo');
    this.storage.setShowCompatibility(true);
    this.zopimService.zopim('logout');
    return this.router.navigate(['auth']);
  }

  /** Once a sign-in; never fails, the next call tries again. */
  async setDeviceData(): Promise<void> {
    if (this.isDataSetted) return;
    const registration = (this.registration ??= this.register());
    try {
      await registration;
      // Not for the worker who has signed in since.
      if (this.registration === registration) this.isDataSetted = true;
    } catch (error) {
      console.error('error', error);
      if (this.registration === registration) this.registration = null;
    }
  }

  private async register(): Promise<void> {
    const device = await this.currentDevice();
    const workerId = this.storage.getWorker()?.id ?? null;
    const { platform, hardwareVersion } = device;
    const [own, alike] = await Promise.all([
      this.deviceData.getWorkerDevices({ hardwareVersion: hardwareVersion ?? null, platform, workerId }),
      this.deviceData.getWorkerDevices({ hardwareVersion: hardwareVersion ?? 'null' }),
    ]);
    if (own.length === 1) {
      const [{ id, screenDiagonal, hardwareModel }] = own;
      const known = { ...device, workerId, id, screenDiagonal: screenDiagonal ?? null, hardwareModel };
      this.storage.setDeviceInfoValue(known);
      await this.deviceData.updateDeviceInfo(known);
      return;
    }
    const isDescribed = own.length === 0 && alike.length > 0 && alike.length < TOO_MANY_ALIKE;
    // With an id it would overwrite the record of another worker.
    const fresh = { ...device, ...(isDescribed && hardwareOf(alike[0])), workerId, id: undefined };
    const created = await this.deviceData.createDeviceInfo(fresh);
    const hardwareModel = fresh.hardwareModel || created.hardwareModel;
    this.storage.setDeviceInfoValue({ ...fresh, id: created.id, hardwareModel });
  }

  /** Sign-out takes the record away. */
  private async currentDevice(): Promise<DeviceInfo> {
    const stored = this.storage.getDeviceInfoValue();
    if (stored) return stored;
    const device = await this.deviceInfo.getClientInfo();
    this.storage.setDeviceInfoValue(device);
    return device;
  }
}
