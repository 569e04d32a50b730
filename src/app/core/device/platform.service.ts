import { Injectable } from '@angular/core';
import type { CapacitorGlobal } from '@capacitor/core';

export interface DeviceHardware {
  manufacturer?: string;
  model?: string;
  uuid?: string;
}

/** The installed app puts it into the page before anything of ours runs. */
const shell = () => (globalThis as { Capacitor?: CapacitorGlobal }).Capacitor;

/** The shorter side of the smallest tablets, in CSS pixels. */
const TABLET = 600;

/** What the client knows of the device that it runs on. In a browser there is none. */
@Injectable({ providedIn: 'root' })
export class PlatformService {
  private known: DeviceHardware = {};

  async ready(): Promise<void> {
    if (!this.isDevice()) return;
    const { Device } = await import('@capacitor/device');
    const [{ manufacturer, model }, { identifier }] = await Promise.all([Device.getInfo(), Device.getId()]);
    this.known = { manufacturer, model, uuid: identifier };
  }

  /** Inside the installed app, not in a browser. */
  isDevice(): boolean {
    return !!shell()?.isNativePlatform();
  }

  isTablet(): boolean {
    return this.isDevice() && Math.min(screen.width, screen.height) >= TABLET;
  }

  isPhone(): boolean {
    return this.isDevice() && !this.isTablet();
  }

  isIos(): boolean {
    return shell()?.getPlatform() === 'ios';
  }

  isAndroid(): boolean {
    return shell()?.getPlatform() === 'android';
  }

  hardware(): DeviceHardware {
    return this.known;
  }

  hideSplashScreen(): void {
    void import('@capacitor/splash-screen').then(({ SplashScreen }) => SplashScreen.hide());
  }

  /** Runs the handlers when the soft keyboard comes and goes. */
  onKeyboard(show: () => void, hide: () => void): void {
    if (!this.isDevice()) return;
    void import('@capacitor/keyboard').then(async ({ Keyboard }) => {
      await Keyboard.addListener('keyboardWillShow', show);
      await Keyboard.addListener('keyboardWillHide', hide);
    });
  }

  /** A page outside the client: in the app the system's browser, else a new window. */
  openOutside(address: string): void {
    window.open(address, '_blank', 'noopener');
  }

  /** The page stays, also when there is no file to be had. */
  download(address: string): void {
    Object.assign(document.createElement('a'), { href: address, download: '' }).click();
  }
}
