import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { Moment } from '#core/moment';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { EmptyComponent } from '#shared/controls/empty.component';
import { injectLeadTo } from '#shared/controls/lead-to';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import { AskingLine } from '#shared/parts/asking-line.service';
import { orderedByHand } from '#shared/parts/part-search';
import { ScreenComponent } from '#shared/screen/screen.component';
import { injectHeading } from '../heading';
import { partHelp } from '../part-help';
import { PartChoice } from './part-choice';
import { ResultCategoryComponent } from './result-category.component';
import { ResultLineComponent } from './result-line.component';
import { ResultTabsComponent } from './result-tabs.component';
import { PartResults } from './results-store';

/** The parts that one source has, to take one of them. */
@Component({
  selector: 'kvx-result',
  imports: [
    BackToDirective,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ResultCategoryComponent,
    ResultLineComponent,
    ResultTabsComponent,
    RouterLink,
    ScreenComponent,
    ShowMoreComponent,
  ],
  providers: [AskingLine, Moment, PartResults, PartChoice],
  templateUrl: './result.component.html',
  styleUrl: './result.component.scss',
})
export class ResultComponent {
  protected readonly results = inject(PartResults);
  protected readonly choice = inject(PartChoice);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly screen = inject(DestroyRef);
  protected readonly videoHelpButtons = partHelp;
  protected readonly heading = injectHeading(this.results.params, signal(this.results.params.vehicle));
  protected readonly title = computed(() => this.results.words() || 'LBL.AUTOPART.OUR_STOCK');
  /** Suppliers sell in dollars. */
  protected readonly currency = (this.results.isStock && this.storage.getCurrency()) || '$';
  protected readonly isEmpty = computed(() => !this.results.isLoading() && !this.results.shown().length);

  protected orderByHand(): void {
    const { params } = this.results;
    this.storage.setPartParams(orderedByHand(params, params.keyword ?? params.searchByDescription));
  }

  constructor() {
    const former = this.router.currentNavigation()?.previousNavigation?.finalUrl;
    void this.start(`${former}`.includes('partSelection'));
    const leadTo = injectLeadTo();
    const from = document.activeElement;
    const leading = effect(() => {
      if (!this.results.isFirstKnown()) return;
      leading.destroy();
      void untracked(() => leadTo(['tour-part-selection-select-item'], from));
    });
  }

  /** What all suppliers have together was gathered by a search, of which a page that was loaded anew knows nothing. */
  private async start(isSearched: boolean): Promise<void> {
    await this.results.start();
    const { source, failMsg } = this.results;
    if (isSearched || source !== 'ALL' || failMsg() || !this.isEmpty() || this.screen.destroyed) return;
    await this.router.navigate(['/main/partSelection'], { replaceUrl: true });
  }
}
