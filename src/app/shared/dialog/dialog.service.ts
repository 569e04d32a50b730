import type { DialogRef } from '@angular/cdk/dialog';
import { inject, Injectable, Injector, type Type } from '@angular/core';

export interface DialogOptions<C> {
  /** Called with the dialog's component before it is first drawn. */
  init?: (component: C) => void;
  /** Values for the component's inputs. */
  inputs?: Record<string, unknown>;
  size?: 'modal-sm' | 'modal-lg';
  panelClass?: string;
  /** A click beside the dialog and Escape do not close it. */
  disableClose?: boolean;
}

/**
 * Opens components as dialogs. They are loaded when first needed, and end themselves with
 * `inject(DialogRef).close(result)`.
 */
@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly injector = inject(Injector);
  private opened = 0;

  /** The dialog's result; undefined when it was closed without one. */
  async open<C, R = unknown>(load: () => Promise<Type<C>>, options: DialogOptions<C> = {}): Promise<R | undefined> {
    const ref = await this.show<C, R>(load, options);
    return new Promise((resolve) => ref.closed.subscribe(resolve));
  }

  /** The open dialog itself, for callers that close it or listen to its component. */
  async show<C, R = unknown>(load: () => Promise<Type<C>>, options: DialogOptions<C> = {}): Promise<DialogRef<R, C>> {
    const [{ Dialog }, component] = await Promise.all([import('@angular/cdk/dialog'), load()]);
    const id = `dialog-${++this.opened}`;
    const ref = this.injector.get(Dialog).open<R, unknown, C>(component, {
      id,
      ariaLabelledBy: `${id}-title`,
      panelClass: ['kvx-dialog', options.size ?? '', options.panelClass ?? ''].filter(Boolean),
      backdropClass: 'kvx-backdrop',
      disableClose: options.disableClose,
      // Not the cross, which stands first.
      autoFocus: 'input, select, textarea, footer button',
    });
    for (const [name, value] of Object.entries(options.inputs ?? {})) ref.componentRef?.setInput(name, value);
    if (ref.componentInstance) options.init?.(ref.componentInstance);
    return ref;
  }
}
