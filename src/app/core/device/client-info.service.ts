import { DOCUMENT, inject, Injectable } from '@angular/core';
import type { DeviceInfo } from '#model/device';
import { LocalStorageService } from '../storage/local-storage.service';
import { TranslateService } from '../translate/translate.service';
import { PlatformService } from './platform.service';
import { isPhoneOrTablet, readBrowser, readPlatform } from './user-agent';

function oneDecimal(value: number): number {
  return Math.round(value * 10) / 10;
}

/** In milliseconds: so long an answer tells how quick the line is. */
const RECENT = 10_000;

/** Describes the running device to the server and to support. */
@Injectable({ providedIn: 'root' })
export class ClientInfoService {
  private readonly document = inject(DOCUMENT);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly platform = inject(PlatformService);

  async getClientInfo(): Promise<DeviceInfo> {
    const { screen, navigator } = window;
    // An element of one inch each way.
    const probe = this.document.getElementById('dpi');
    const width = screen.width / (probe?.offsetWidth || 96);
    const height = screen.height / (probe?.offsetHeight || 96);
    const stored = this.storage.getDeviceInfoValue();
    const device: DeviceInfo = {
      appType: 'SHOP-APP',
      ...readBrowser(navigator),
      browserAgent: navigator.userAgent,
      hardware: this.hardware(),
      ...readPlatform(navigator),
      screenColor: screen.colorDepth,
      screenResolutionH: screen.height,
      screenResolutionW: screen.width,
      screenSizeH: oneDecimal(height),
      screenSizeW: oneDecimal(width),
      // The user may have corrected it.
      screenDiagonal: stored ? stored.screenDiagonal : oneDecimal(Math.hypot(width, height)),
      workerId: this.storage.getWorker()?.id ?? null,
      signLast: new Date().toISOString(),
    };
    if (isPhoneOrTablet(navigator)) {
      const { manufacturer, model, uuid } = this.platform.hardware();
      Object.assign(device, {
        hardwareBrand: manufacturer,
        hardwareVersion: model,
        hardwareUuid: uuid,
        appSysid: '',
        statusObd: '',
      } satisfies Partial<DeviceInfo>);
    }
    return { ...device, responseLast: await this.measureAnswer() };
  }

  /** In milliseconds. The first screen waits for no second answer where the start has just got one. */
  private async measureAnswer(): Promise<number> {
    const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const texts = answers.findLast(({ name }) => name.includes('/reference/byLanguage/EN'));
    if (texts && performance.now() - texts.responseEnd < RECENT) return Math.round(texts.duration);
    const asked = Date.now();
    await this.translate.getTranslation('EN');
    return Date.now() - asked;
  }

  private hardware(): DeviceInfo['hardware'] {
    if (!this.platform.isDevice()) return 'DESKTOP';
    if (this.platform.isTablet()) return 'TABLET';
    return this.platform.isPhone() ? 'MOBILE' : undefined;
  }
}
