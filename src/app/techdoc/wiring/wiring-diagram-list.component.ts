import { Component, computed, inject, input, output, signal } from '@angular/core';
import { type Params, RouterLink } from '@angular/router';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { TechDocResult } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { IconComponent } from '#shared/icon/icon.component';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { WiringDiagramService } from '../clients/wiring-diagram.service';
import { handleResultForChilton } from './groups';

const PAGE_SIZE = 12;

/** The diagrams of one library; all of them open outside. */
@Component({
  selector: 'kvx-wiring-diagram-list',
  imports: [EmptyComponent, IconComponent, LoadingSpinnerComponent, RouterLink, ShowMoreComponent, TranslatePipe],
  template: `
    @if (isCardMissing()) {
      <kvx-empty text="LBL.DOCS.ADD_CHILTON">
        <a class="button tonal" routerLink="/main/configs/techdoc-config">
          {{ 'LBL.EXTENSION.GO_TO_CONFIG' | translate }}
        </a>
      </kvx-empty>
    } @else if (diagrams.loading()) {
      <kvx-loading-spinner />
    } @else {
      <nav>
        @for (entry of result(); track $index) {
          <button type="button" (click)="openInExtenstion(entry)">
            <span>{{ entry.title }}</span><kvx-icon name="chevron_right" />
          </button>
        } @empty {
          <kvx-empty text="LBL.WIRING_DIAGRAMS.NO_DATA" [failed]="diagrams.failed()" (again)="diagrams.reload()" />
        }
      </nav>
      @if (source() === 'HN' ? lastItem() : moreItems()) {
        <kvx-show-more [showMore]="true" [noChangeDirection]="true" (onClick)="showMore()" />
      }
    }
  `,
  styleUrl: './rows.scss',
})
export class WiringDiagramListComponent {
  readonly source = input.required<'HN' | 'CL'>();
  readonly vehicle = input.required<Params>();
  /** Of the library, where it takes one. */
  readonly isCardMissing = input(false);
  readonly openOnExtensionEvent = output<TechDocResult>();

  private readonly client = inject(WiringDiagramService);
  private readonly pages = inject(OutsidePages);

  protected readonly diagrams = injectRead<TechDocResult[], 'HN' | 'CL' | undefined>({
    params: () => (this.isCardMissing() ? undefined : this.source()),
    load: async (source) => {
      if (source === 'HN') return (await this.client.getDiagramsForHaynes(this.vehicle())).result ?? [];
      return handleResultForChilton((await this.client.getDiagramsForChilton(this.vehicle())).result ?? []);
    },
    initial: [],
  });
  private readonly limit = signal(PAGE_SIZE);
  protected readonly result = computed(() =>
    this.source() === 'HN' ? this.diagrams.value() : this.diagrams.value().slice(0, this.limit()),
  );
  /** Haynes ends its list with where the others are. */
  protected readonly lastItem = computed(() => this.diagrams.value().at(-1));
  protected readonly moreItems = computed(() => this.diagrams.value().length > this.limit());

  protected showMore(): void {
    if (this.source() === 'HN') this.openInExtenstion(this.lastItem()!);
    else this.limit.update((limit) => limit + PAGE_SIZE);
  }

  protected openInExtenstion(entry: TechDocResult): void {
    if (this.source() === 'HN') this.openOnExtensionEvent.emit(entry);
    else this.pages.openWebPage(entry.previewPath ?? '');
  }
}
