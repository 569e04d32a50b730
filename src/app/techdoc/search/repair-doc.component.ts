import { afterNextRender, Component, effect, ElementRef, inject, Injector, untracked } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { vehicleName } from '#model/names';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { EstimateService } from '../clients/estimate.service';
import { DocumentationExtension } from '../extension/documentation-extension';
import { OutsideDocuments } from '../extension/outside-documents';
import { techDocHelp } from '../help';
import { DocumentRoads } from '../roads';
import { EntryComponent } from './entry.component';
import { titles } from './modes';
import { SearchStore } from './search-store';

/** Finds repair manuals, bulletins, trouble codes or component locations for a car. */
@Component({
  selector: 'kvx-repair-doc',
  imports: [
    EmptyComponent,
    EntryComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PopoverDirective,
    ScreenComponent,
    ShowMoreComponent,
    StartsHereDirective,
    TranslatePipe,
    TypeaheadDirective,
  ],
  providers: [DocumentationExtension, OutsideDocuments, SearchStore],
  templateUrl: './repair-doc.component.html',
  styleUrls: ['../page.scss', './repair-doc.component.scss'],
})
export class RepairDocComponent {
  protected readonly store = inject(SearchStore);
  protected readonly extension = inject(DocumentationExtension);
  private readonly storage = inject(LocalStorageService);
  private readonly estimates = inject(EstimateService);
  private readonly roads = inject(DocumentRoads);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly videoHelpButtons = techDocHelp;
  protected readonly title = titles[this.store.type]!;
  protected readonly isLocationsMode = this.store.type === 'COMPONENT_LOCATION';
  protected readonly placeholder =
    this.store.type === 'OBD' ? 'LBL.REPAIR_DOC.PLACEHOLDER_OBD' : 'LBL.SPEC_MAIN_PAGE.PLEASE_SPECIFY_SEARCH';
  protected readonly vehicleName = vehicleName;
  protected readonly keywords = (text: string) => this.estimates.getEstimateKeywords(text);

  constructor() {
    const injector = inject(Injector);
    const { opened } = this.store;
    const returning = effect(() => {
      if (opened === undefined || !this.store.techDocs().length) return;
      untracked(() => returning.destroy());
      afterNextRender({ read: () => this.show(opened) }, { injector });
    });
  }

  /** Whoever comes back from a document goes on where it was found. */
  private show(position: number): void {
    const entry = this.element.querySelectorAll<HTMLElement>('kvx-document-entry')[position];
    entry?.scrollIntoView({ block: 'center' });
    entry?.querySelector<HTMLElement>('button')?.focus({ preventScroll: true });
  }

  protected search(event: Event): void {
    event.preventDefault();
    this.store.run();
  }

  protected goBack(): void {
    if (this.store.isFromRepair) {
      this.storage.setDtcMode(false);
      this.storage.setTsbMode(false);
    }
    this.roads.backToStart();
  }
}
