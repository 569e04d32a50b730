/*
 * Shows one supplier as a row: who it is, how far its search has come, and a button to see its
 * parts. Everything derives from the one channel passed in, whose outcome is a signal, so the row
 * follows the search as it runs. The button hands that same channel back to the parent, which
 * decides how to open it.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { OutcomeComponent } from './outcome.component';
import type { SearchChannel } from './search-run';

/** What one supplier has. */
@Component({
  selector: 'kvx-channel-list',
  imports: [LabelEditComponent, OutcomeComponent, TranslatePipe],
  template: `
    @let supplier = this.supplier().channel.extra.partSupplier;
    <div class="who">
      @if (supplier.logoImage) {
        <img [src]="supplier.logoImage" [alt]="supplier.nameShort" />
      } @else {
        <span>
          <strong>{{ name() }}</strong>
          @if (title() && title() !== name()) {
            <small>{{ title() }}</small>
          }
        </span>
      }
      <span class="mute">{{ this.supplier().channel.viaService | translate }}</span>
    </div>
    <kvx-outcome [source]="this.supplier()" [name]="name()" />
    <button
      type="button"
      class="action outlined sm tour-part-selection-select-part"
      [disabled]="!canBeSeen()"
      (click)="selectBtn.emit(this.supplier())"
    >
      <kvx-label-edit ref="LBL.AUTOPART.SELECT_PART" />
      <span class="hidden-label">{{ name() }}</span>
    </button>
  `,
  styleUrl: './row.scss',
  styles: `
    .who {
      display: grid;
      grid-template-columns: 132px 1fr;
      align-items: center;
      gap: 12px;

      strong {
        font-weight: 600;
      }
      img {
        max-height: 28px;
      }
      small {
        display: block;
        color: var(--mute);
      }
      .mute,
      small {
        font-size: 12.5px;
      }
    }
    @media (max-width: 960px) {
      .who {
        grid-template-columns: none;
        gap: 0;
      }
    }
    @media (max-width: 700px) {
      .who {
        display: flex;
        flex-wrap: wrap;
        gap: 0 8px;

        small {
          display: none;
        }
      }
    }
  `,
})
export class ChannelListComponent {
  readonly supplier = input.required<SearchChannel>();
  readonly selectBtn = output<SearchChannel>();

  /** Mostly the address of the store. The row of NAPA stands for several accounts. */
  protected readonly title = computed(() => {
    // channelsOf() puts a list of accounts here for the shared row, and no single preference could
    // speak for all of them.
    const { shopSupplier } = this.supplier().channel.extra;
    return Array.isArray(shopSupplier) ? null : shopSupplier.preference;
  });
  /** Accounts that the shop has named itself stand for suppliers of their own. */
  protected readonly name = computed(() => {
    const { id, nameShort } = this.supplier().channel.extra.partSupplier;
    // For an id with "MORE_" the title becomes the name, and the template then leaves out the
    // second line because both are equal. An empty title falls back to the short name.
    return (id.includes('MORE_') && this.title()) || nameShort;
  });
  /**
   * A supplier with a catalog of its own sends a response instead of a count, and its button has
   * to work too. With 0 parts and no response there is nothing to open.
   */
  protected readonly canBeSeen = computed(() => {
    const { count, response } = this.supplier().outcome();
    return !!count || !!response;
  });
}
