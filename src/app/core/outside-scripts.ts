/** Scripts of other services. The start page names their addresses; without one the service isn't offered. */
export type OutsideScript = 'live-chat' | 'conversion' | 'card-payment' | 'paypal' | 'facebook';

const loads = new Map<OutsideScript, Promise<void>>();

function settingOf(name: OutsideScript): HTMLMetaElement | null {
  return document.querySelector(`meta[name="${name}"]`);
}

export function isOffered(name: OutsideScript): boolean {
  return !!settingOf(name)?.content;
}

/** A further setting of the service, such as the account's number. */
export function detailOf(name: OutsideScript, detail: string): string {
  return settingOf(name)?.dataset[detail] ?? '';
}

/** Fetched once, when first needed. */
export function loadScript(name: OutsideScript): Promise<void> {
  const load =
    loads.get(name) ??
    new Promise<void>((resolve, reject) => {
      const script = document.createElement('script');
      script.src = settingOf(name)!.content;
      script.async = true;
      script.onload = () => resolve();
      script.onerror = () => {
        script.remove();
        loads.delete(name);
        reject(new Error(`The script of ${name} could not be loaded`));
      };
      document.head.append(script);
    });
  loads.set(name, load);
  return load;
}
