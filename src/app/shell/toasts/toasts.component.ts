import { afterNextRender, Component, DestroyRef, effect, ElementRef, inject } from '@angular/core';
import { type ToastKind, ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import type { IconName } from '#shared/icon/icons';

const iconOfKind: Record<ToastKind, IconName> = {
  info: 'info',
  success: 'check_circle',
  warning: 'warning',
  error: 'error',
};

@Component({
  selector: 'kvx-toasts',
  imports: [IconComponent, TranslatePipe],
  template: `
    @for (toast of service.toasts(); track toast.id) {
      <div [class]="toast.kind">
        <button type="button" (click)="service.close(toast.id)">
          <kvx-icon [name]="icons[toast.kind]" />
          <span>
            @if (toast.title) {
              <strong>{{ toast.title }}</strong>
            }
            {{ toast.message }}
          </span>
        </button>
        @if (toast.undo) {
          <button type="button" class="text sm" (click)="service.close(toast.id); toast.undo()">
            {{ 'LBL.RECOVERY.RECOVERY' | translate }}
          </button>
        }
      </div>
    }
  `,
  styleUrl: './toasts.component.scss',
  host: { 'aria-live': 'assertive', popover: 'manual' },
})
export class ToastsComponent {
  protected readonly service = inject(ToastService);
  protected readonly icons = iconOfKind;

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // An open dialog hides the rest of the page, also from screen readers; a failure in it must be heard.
    afterNextRender(() => document.body.append(element));
    const left = new AbortController();
    inject(DestroyRef).onDestroy(() => {
      element.remove();
      left.abort();
    });
    // A phone's keyboard lies over the lower part of the page.
    const view = window.visualViewport;
    const lift = () => {
      const covered = view ? window.innerHeight - view.height - view.offsetTop : 0;
      element.style.setProperty('--covered', `${Math.max(0, covered)}px`);
    };
    for (const name of ['resize', 'scroll']) view?.addEventListener(name, lift, { signal: left.signal });
    effect(() => {
      if (!this.service.toasts().length) return;
      // Shown anew, it comes to lie above the dialogs opened since.
      element.hidePopover?.();
      element.showPopover?.();
    });
  }
}
