import { inject, Injectable } from '@angular/core';
import { detailOf, isOffered, loadScript } from '#core/outside-scripts';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';

/** What the script of Facebook puts into the page. */
interface FacebookScript {
  init(options: { appId: string; status: boolean; xfbml: boolean; version: string }): void;
  Event: { subscribe(event: 'edge.create', listener: (address: string) => void): void };
  XFBML: { parse(): void };
}
declare const FB: FacebookScript;

/** Likes of a shop's page. Without the script the page itself is opened, and whoever goes there is believed. */
@Injectable({ providedIn: 'root' })
export class FacebookService {
  private readonly pages = inject(OutsidePages);
  private readonly listeners = new Set<(address: string) => void>();
  private started?: Promise<void>;
  readonly isOffered = isOffered('facebook');

  /** Turns the elements of the class fb-like into buttons. */
  async start(): Promise<void> {
    if (!this.isOffered) return;
    const isFirst = !this.started;
    try {
      await (this.started ??= this.load());
      if (!isFirst) FB.XFBML.parse();
    } catch (error) {
      // A blocked script takes nothing from the rest of the page.
      this.started = undefined;
      console.warn(error);
    }
  }

  private async load(): Promise<void> {
    await loadScript('facebook');
    FB.init({ appId: detailOf('facebook', 'app'), status: true, xfbml: true, version: 'v2.8' });
    FB.Event.subscribe('edge.create', (address) => this.tell(address));
  }

  openAndLike(address: string): void {
    this.pages.openWebPage(address);
    this.tell(address);
  }

  /** Gives the way to end it. */
  onLike(listener: (address: string) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private tell(address: string): void {
    for (const listener of this.listeners) listener(address);
  }
}
