import { Component, type ElementRef, input, linkedSignal, output, viewChild } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** The car, the words to search for, and the button that starts it. */
@Component({
  selector: 'kvx-search',
  imports: [IconComponent, LabelEditComponent, StartsHereDirective, TranslatePipe],
  template: `
    <div class="who">
      <span class="mute">{{ vehicleName() || ('LBL.AUTOPART.NO_VEHICLE' | translate) }}</span>
      @if (!repairMode()) {
        <button type="button" class="text sm" (click)="openVehicleFilter.emit()">
          <kvx-label-edit ref="LBL.AUTOPART.SELECT_VEHICLE" />
        </button>
      }
    </div>
    <input
      #words
      kvxStartsHere
      type="text"
      autocomplete="off"
      [placeholder]="'LBL.REPAIR.TYPE_KEYWORDS' | translate"
      [attr.aria-label]="'LBL.REPAIR.TYPE_KEYWORDS' | translate"
      [value]="keyword()"
      (input)="keyword.set($any($event.target).value)"
      (keydown.enter)="search.emit(keyword())"
    />
    <button type="button" class="action filled sm" (click)="search.emit(keyword())">
      <kvx-icon name="search" /><kvx-label-edit ref="LBL.ESTIMATE.SEARCH" />
    </button>
  `,
  styleUrl: './row.scss',
  styles: `
    .who {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 8px;

      button {
        padding: 0;
      }
    }
    input {
      grid-column: bar / button;
    }
    @media (max-width: 700px) {
      :host {
        grid-template: 'who who' auto 'result button' auto / minmax(0, 1fr) auto;
        gap: 4px 8px;
      }
      input {
        grid-area: result;
      }
    }
  `,
  host: { class: 'card' },
})
export class SearchComponent {
  readonly vehicleName = input('');
  /** The car of a repair can't be changed here. */
  readonly repairMode = input(false);
  readonly searchByDescription = input('');
  readonly openVehicleFilter = output();
  readonly search = output<string>();
  protected readonly keyword = linkedSignal(() => this.searchByDescription());
  private readonly words = viewChild.required<ElementRef<HTMLInputElement>>('words');

  /** The letter of a key that is on its way down gets there, too. */
  typeOn(): void {
    this.words().nativeElement.focus();
    this.words().nativeElement.select();
  }
}
