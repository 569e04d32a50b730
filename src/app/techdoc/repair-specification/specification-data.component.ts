/*
 * Shows one category as a panel whose lines are fetched on demand, put into groups by groupLines()
 * and drawn group by group. isOpen decides what is visible, while wasOpened remembers that the
 * header was used, so that closing the panel doesn't take back the request. changeHeader() serves
 * both and also tries a failed load again.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import type { Params } from '@angular/router';
import { injectRead } from '#core/read';
import type { SpecificationCategory, SpecificationLine } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { RepairSpecificationService } from '../clients/repair-specification.service';
import { groupLines } from './group-lines';
import { SpecificationGroupComponent } from './specification-group.component';

/** The values of one system, asked for when its panel first opens. */
@Component({
  selector: 'kvx-specification-data',
  imports: [EmptyComponent, IconComponent, LoadingSpinnerComponent, SpecificationGroupComponent],
  template: `
    @if (category().name) {
      <button type="button" [attr.aria-expanded]="isOpen()" (click)="changeHeader()">
        {{ category().name }}
        <kvx-icon [name]="isOpen() ? 'keyboard_arrow_up' : 'keyboard_arrow_down'" />
      </button>
    }
    @if (isOpen()) {
      @if (lines.loading()) {
        <kvx-loading-spinner />
      } @else {
        @for (group of grouped().groups; track group.key) {
          <kvx-specification-group
            [group]="group"
            [vehicle]="vehicleInput()"
            [hideSubmodel]="grouped().hideSubmodel"
            [hideEngine]="grouped().hideEngine"
          />
        } @empty {
          <kvx-empty text="LBL.SPEC_MAIN_PAGE.NO_RES_FOUND" [failed]="lines.failed()" (again)="lines.reload()" />
        }
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      justify-content: space-between;
      width: 100%;
      min-height: 48px;
      padding: 0 16px;
      border-radius: 0;
      font-size: 16px;
      font-weight: 650;
    }
    kvx-icon {
      color: var(--mute);
    }
  `,
})
export class SpecificationDataComponent {
  /**
   * Without a name there is no button, so such a category shows its lines only when isOpenAtFirst
   * is set.
   */
  readonly category = input.required<SpecificationCategory>();
  readonly vehicleInput = input.required<Params>();
  readonly isOpenAtFirst = input(false);

  private readonly client = inject(RepairSpecificationService);
  /**
   * Follows the input until the user clicks; a changed input would set it anew.
   */
  protected readonly isOpen = linkedSignal(() => this.isOpenAtFirst());
  private readonly wasOpened = signal(false);

  protected readonly lines = injectRead<SpecificationLine[], number | string | undefined>({
    // Undefined holds the request back until the panel is wanted. isOpen is left out on purpose:
    // with it, each closing and opening would change the parameter.
    params: () => (this.isOpenAtFirst() || this.wasOpened() ? this.category().id : undefined),
    // A missing answer becomes an empty list, which groupLines() turns into no groups, and the
    // template then shows the empty box.
    load: async (id) => (await this.client.getSpecificationCategory(this.vehicleInput(), id)) ?? [],
    initial: [],
  });
  protected readonly grouped = computed(() => groupLines(this.lines.value()));

  protected changeHeader(): void {
    this.isOpen.update((isOpen) => !isOpen);
    // Stays true from the first click on, whichever way the panel was turned.
    this.wasOpened.set(true);
    // The parameter is the same as before at this point, so a failed load needs an explicit push
    // to run again.
    if (this.lines.failed()) this.lines.reload();
  }
}
