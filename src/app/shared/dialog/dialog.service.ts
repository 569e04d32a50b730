import type { Dialog, DialogRef } from '@angular/cdk/dialog';
import { type DestroyRef, inject, Injectable, Injector, type Type } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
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
  private opened = 0;
  private dialogs?: Dialog;

  constructor() {
    // Whoever was signed out meanwhile has no use for a question about a record.
    inject(Router).events.subscribe((event) => {
      if (!(event instanceof NavigationEnd) || !event.urlAfterRedirects.startsWith('/auth')) return;
      this.dialogs?.openDialogs.forEach(({ config }) => (config.closePredicate = undefined));
      this.dialogs?.closeAll();
    });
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
    try {
      const [{ Dialog }, component] = await Promise.all([import('@angular/cdk/dialog'), load()]);
      if (options.screen?.destroyed) return undefined;
      const ref = this.openOnce<C, R>(this.injector.get(Dialog), component, options);
      const forget = options.screen?.onDestroy(() => ref?.close());
      ref?.closed.subscribe(forget);
      return ref;
    } finally {
      setTimeout(stop, DOUBLE_CLICK);
    }
  }

  private openOnce<C, R>(dialogs: Dialog, component: Type<C>, options: DialogOptions<C>): DialogRef<R, C> | undefined {
    this.dialogs = dialogs;
    const isOpen = dialogs.openDialogs.some(
      ({ componentInstance, config }) => componentInstance instanceof component && config.data === options.subject,
    );
    if (isOpen) return undefined;
    const id = `dialog-${++this.opened}`;
    const ref = dialogs.open<R, unknown, C>(component, {
      id,
      ariaLabelledBy: `${id}-title`,
      panelClass: ['kvx-dialog', options.size ?? '', options.panelClass ?? ''].filter(Boolean),
      backdropClass: 'kvx-backdrop',
      disableClose: options.disableClose,
      closeOnNavigation: !options.screen,
      data: options.subject,
      // On a touch screen the keyboard would cover half of it.
      autoFocus: matchMedia('(pointer: coarse)').matches ? 'dialog' : 'first-tabbable',
    });
    for (const [name, value] of Object.entries(options.inputs ?? {})) ref.componentRef?.setInput(name, value);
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
