import type { Dialog, DialogRef } from '@angular/cdk/dialog';
import { afterNextRender, type DestroyRef, inject, Injectable, Injector, type Type } from '@angular/core';
import { NavigationCancel, NavigationEnd, NavigationStart, Router } from '@angular/router';
import { first } from 'rxjs';
import { systemError, toApiError } from '#core/http/api-error';
import { needsNewPage } from '#core/outdated';
import { ToastService } from '#core/toast/toast.service';

export interface DialogOptions<C> {
  /** Called with the dialog's component before it is first drawn. */
  init?: (component: C) => void;
  /** Values for the component's inputs. */
  inputs?: Record<string, unknown>;
  size?: 'modal-sm' | 'modal-md' | 'modal-lg';
  panelClass?: string;
  /** A click beside the dialog and Escape do not close it. */
  disableClose?: boolean;
  /** What the dialog is about, where the same one may open over itself for something else. */
  subject?: string;
  /** Of a screen outside of which the dialog makes no sense: it ends with it, and stays as long as the screen does. */
  screen?: DestroyRef;
}

const DOUBLE_CLICK = 500;

/**
 * Opens components as dialogs. They are loaded when first needed, and end themselves with
 * `inject(DialogRef).close(result)`.
 */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly injector = inject(Injector);
  private readonly toast = inject(ToastService);
  private readonly router = inject(Router);
  private opened = 0;
  private dialogs?: Dialog;
  /** These end with their screen. */
  private readonly ofScreens = new WeakSet<object>();
  /** To another page by the browser's history or its bar: dialogs end with the former one. */
  private isByBrowser = false;
  /** The device's way back, or its way forward again. */
  private isInHistory = false;

  private readonly exits = new WeakMap<object, () => Promise<void>>();
  private focused?: HTMLElement;

  constructor() {
    document.addEventListener('focusin', ({ target }) => (this.focused = target as HTMLElement));
    // What was left by a click on empty ground isn't to get it back.
    document.addEventListener('focusout', ({ target }) => {
      if (!(target as HTMLElement).matches(':disabled')) this.focused = undefined;
    });
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.isByBrowser = event.navigationTrigger !== 'imperative';
        this.isInHistory = !!event.restoredState;
      }
      if (!(event instanceof NavigationEnd)) return;
      // Whoever was signed out meanwhile has no use for a question about a record.
      const isSignedOut = this.isAtDoor();
      for (const dialog of [...(this.dialogs?.openDialogs ?? [])].reverse()) {
        if (!isSignedOut && (!this.isByBrowser || this.ofScreens.has(dialog))) continue;
        dialog.config.closePredicate = undefined;
        dialog.close();
      }
    });
  }

  /** What a component opens above its screen by itself, and closes with it, gives way to the way back as well. */
  add(dialogs: Dialog, layer: DialogRef): void {
    this.dialogs = dialogs;
    this.ofScreens.add(layer);
  }

  /** For a dialog with `disableClose`: Escape and the way back close it if it may go. */
  askFirst(dialog: DialogRef, mayClose: () => Promise<boolean>): void {
    const leave = async () => void ((await mayClose()) && dialog.close());
    dialog.keydownEvents.subscribe(({ key }) => void (key === 'Escape' && leave()));
    this.exits.set(dialog, leave);
  }

  /**
   * On a tablet the way back closes what stands above the screen, as Escape does. False when nothing does, or it was
   * another way.
   */
  closedByWayBack(): boolean {
    const top = this.isInHistory && this.dialogs?.openDialogs.at(-1);
    const leave = top && this.exits.get(top);
    if (!top || (top.disableClose && !leave)) return false;
    // No question stays open once another way is taken: this one ends first.
    if (leave) this.router.events.pipe(first((event) => event instanceof NavigationCancel)).subscribe(leave);
    else top.close();
    return true;
  }

  /** For a dialog that waits for a good moment: with the files there, it opens before that has passed. */
  async prepare(): Promise<Dialog> {
    return (this.dialogs ??= this.injector.get((await import('@angular/cdk/dialog')).Dialog));
  }

  /** The dialog's result; undefined when it was closed without one, or could not be opened, which is told. */
  async open<C, R = unknown>(load: () => Promise<Type<C>>, options: DialogOptions<C> = {}): Promise<R | undefined> {
    try {
      const ref = await this.show<C, R>(load, options);
      return await new Promise((resolve) => (ref ? ref.closed.subscribe(resolve) : resolve(undefined)));
    } catch (failure) {
      const error = (await needsNewPage(failure)) ? systemError('UPDATED') : toApiError(failure);
      this.toast.errorPopupApi(error);
      return undefined;
    }
  }

  /**
   * The open dialog itself, for callers that close it or listen to its component; nothing when it stands there
   * already. Fails when its file is missing.
   */
  async show<C, R = unknown>(
    load: () => Promise<Type<C>>,
    options: DialogOptions<C> = {},
  ): Promise<DialogRef<R, C> | undefined> {
    const stop = ignoreDoubleClicks();
    const wasAtDoor = this.isAtDoor();
    try {
      const [dialogs, component] = await Promise.all([this.prepare(), load()]);
      // Signed out meanwhile, as above.
      if (options.screen?.destroyed || (this.isAtDoor() && !wasAtDoor)) return undefined;
      const ref = this.openOnce<C, R>(dialogs, component, options);
      const forget = options.screen?.onDestroy(() => ref?.close());
      ref?.closed.subscribe(forget);
      return ref;
    } finally {
      setTimeout(stop, DOUBLE_CLICK);
    }
  }

  private isAtDoor(): boolean {
    return this.router.url.startsWith('/auth');
  }

  private openOnce<C, R>(dialogs: Dialog, component: Type<C>, options: DialogOptions<C>): DialogRef<R, C> | undefined {
    const isOpen = dialogs.openDialogs.some(
      ({ componentInstance, config }) => componentInstance instanceof component && config.data === options.subject,
    );
    if (isOpen) return undefined;
    const id = `dialog-${++this.opened}`;
    // What is off until the answer comes, or was until now, has lost the cursor, and gets it back.
    const asking = this.focused?.matches('button, :disabled') ? this.focused : undefined;
    const ref = dialogs.open<R, unknown, C>(component, {
      id,
      ariaLabelledBy: `${id}-title`,
      panelClass: ['kvx-dialog', options.size ?? '', options.panelClass ?? ''].filter(Boolean),
      backdropClass: 'kvx-backdrop',
      disableClose: options.disableClose,
      closeOnNavigation: false,
      data: options.subject,
      // On a touch screen the keyboard would cover half of it.
      autoFocus: matchMedia('(pointer: coarse)').matches ? 'dialog' : 'first-tabbable',
    });
    for (const [name, value] of Object.entries(options.inputs ?? {})) ref.componentRef?.setInput(name, value);
    const giveBack = () => void (document.activeElement === document.body && asking?.focus());
    if (asking) ref.closed.subscribe(() => afterNextRender(giveBack, { injector: this.injector }));
    if (options.screen) this.ofScreens.add(ref);
    if (ref.componentInstance) options.init?.(ref.componentInstance);
    return ref;
  }
}

/** The second half of a double click belongs to the first: it opens nothing more and closes nothing. */
function ignoreDoubleClicks(): () => void {
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) return;
    event.preventDefault();
    event.stopPropagation();
  };
  document.addEventListener('click', ignore, true);
  return () => document.removeEventListener('click', ignore, true);
}
