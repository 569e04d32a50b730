import { Component, inject } from '@angular/core';
import { type ToastKind, ToastService } from '#core/toast/toast.service';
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
  imports: [IconComponent],
  template: `
    @for (toast of service.toasts(); track toast.id) {
      <button type="button" [class]="toast.kind" (click)="service.close(toast.id)">
        <kvx-icon [name]="icons[toast.kind]" />
        <span>
          @if (toast.title) {
            <strong>{{ toast.title }}</strong>
          }
          {{ toast.message }}
        </span>
      </button>
    }
  `,
  styleUrl: './toasts.component.scss',
  host: { 'aria-live': 'assertive' },
})
export class ToastsComponent {
  protected readonly service = inject(ToastService);
  protected readonly icons = iconOfKind;
}
