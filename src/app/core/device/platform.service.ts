import { Injectable } from '@angular/core';

export interface DeviceHardware {
  manufacturer?: string;
  model?: string;
  uuid?: string;
}

/** What the client knows of the device that it runs on. In a browser there is none. */
@Injectable({ providedIn: 'root' })
export class PlatformService {
  ready(): Promise<void> {
    return Promise.resolve();
  }

  /** Inside the installed app, not in a browser. */
  isDevice(): boolean {
    return false;
  }

  isTablet(): boolean {
    return false;
  }

  isPhone(): boolean {
    return false;
  }

  isIos(): boolean {
    return false;
  }

  isAndroid(): boolean {
    return false;
  }

  hardware(): DeviceHardware {
    return {};
  }

  hideSplashScreen(): void {}

  /** Runs the handlers when the soft keyboard comes and goes. */
  onKeyboard(_show: () => void, _hide: () => void): void {}

  /** A page outside the client: in the app the system's browser, else a new window. */
  openOutside(address: string): void {
    window.open(address, '_blank', 'noopener');
  }
}
