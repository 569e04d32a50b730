/** A window of the installed app for somebody else's page, which tells what happens there. */
export interface PageWindow {
  addEventListener(name: 'loadstop' | 'loaderror', heard: (event: { url: string }) => void): void;
  addEventListener(name: 'exit', heard: () => void): void;
  addEventListener(name: 'message', heard: (event: { data: { action?: string; status?: string } }) => void): void;
  close(): void;
}

const device = globalThis as {
  cordova?: { InAppBrowser?: { open(address: string, target: string, options: string): PageWindow } };
};

/** Nothing in a browser. */
export const openPageWindow = (address: string): PageWindow | undefined =>
  device.cordova?.InAppBrowser?.open(address, '_blank', 'location=yes');
