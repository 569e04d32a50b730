import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { onReturn } from '#core/read';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';
import { BackToDirective } from '../leaving/back-to.directive';

/**
 * Stands where a list or a record would: says that there is nothing, or that it couldn't be loaded, and then offers
 * another try, or the way back to the list of a record that is gone. The content says what to do next, such as a button
 * that adds the first one.
 */
@Component({
  selector: 'kvx-empty',
  imports: [BackToDirective, IconComponent, TranslatePipe],
  template: `
    <p role="status">
      {{ reason() | translate }}
    </p>
    @if (isGone()) {
      <a class="button tonal" [kvxBackTo]="list()"> <kvx-icon name="list" />{{ 'LBL.SHARED.TO_LIST' | translate }} </a>
    } @else if (!failed()) {
      <ng-content />
    } @else if (!isDenied()) {
      <button type="button" class="tonal" (click)="again.emit()">
        <kvx-icon name="refresh" />{{ 'LBL.SHARED.TRY_AGAIN' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
    }
    /* Above a list that is still there. */
    :host(.banner) {
      display: flex;
      flex-wrap: wrap;
      gap: 4px 12px;
      padding: 4px 12px;
      color: var(--warn);
      text-align: left;
    }
  `,
  host: { class: 'empty' },
})
export class EmptyComponent {
  /** A label key or a plain text. */
  readonly text = input('LBL.MAIN.LIST_EMPTY');
  readonly failed = input(false);
  /** What to say then. */
  readonly failure = input('LBL.SHARED.NOT_LOADED');
  readonly isGone = input(false);
  /** The address of the list in which the record stood. */
  readonly list = input('');
  readonly again = output();
  private readonly toast = inject(ToastService);

  constructor() {
    let isLeft = false;
    inject(DestroyRef).onDestroy(() => (isLeft = true));
    // Some ask again without this.
    const ask = () => !isLeft && this.failed() && !this.isGone() && this.again.emit();
    onReturn(() => setTimeout(ask));
  }

  /** The worker may not see it. */
  protected readonly isDenied = computed(() => this.failed() && this.toast.isDenied);
  protected readonly reason = computed(() => {
    if (this.isGone()) return 'LBL.SHARED.GONE';
    if (this.isDenied()) return 'PERMISSION.ERROR.ACCESS_DENIED_DESCRIPTION';
    return this.failed() ? this.failure() : this.text();
  });
}
