import { Component, computed, inject, linkedSignal } from '@angular/core';
import { ActivatedRoute, type Params, RouterLink } from '@angular/router';
import { IntegrationService } from '#core/clients/integration.service';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import type { Integration } from '#model/integration';
import type { Shop } from '#model/shop';
import type { TechDocResult } from '#model/techdoc';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { IconComponent } from '#shared/icon/icon.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { TechDocService } from '../clients/tech-doc.service';
import { WiringDiagramService } from '../clients/wiring-diagram.service';
import { DocumentationExtension } from '../extension/documentation-extension';
import { hasCard, OutsideDocuments } from '../extension/outside-documents';
import { vehicleTitle } from '../vehicle-query';
import { groupDiagrams, type WiringGroup } from './groups';
import { WiringDiagramListComponent } from './wiring-diagram-list.component';

type Tab = 'motor' | 'haynes' | 'chilton';

/** The wiring diagrams of a car, from the data provider and from two libraries. */
@Component({
  selector: 'kvx-wiring-diagram-page',
  imports: [
    IconComponent,
    InfoButtonComponent,
    LoadingSpinnerComponent,
    RouterLink,
    ScreenComponent,
    SegmentsComponent,
    WiringDiagramListComponent,
  ],
  providers: [DocumentationExtension, OutsideDocuments],
  templateUrl: './wiring-diagram-page.component.html',
  styleUrls: ['../page.scss', '../document.scss', './rows.scss', './wiring-diagram-page.component.scss'],
})
export class WiringDiagramPageComponent {
  private readonly client = inject(WiringDiagramService);
  private readonly provider = inject(TechDocService);
  private readonly shops = inject(ShopService);
  private readonly integrations = inject(IntegrationService);
  private readonly outside = inject(OutsideDocuments);

  protected readonly vehicleInput: Params = inject(ActivatedRoute).snapshot.queryParams;
  protected readonly title = vehicleTitle(this.vehicleInput);

  /** Without groups the shop doesn't have the data provider, or that has failed. */
  private readonly motor = injectRead<{ groups?: WiringGroup[] } | null, boolean>({
    params: () => true,
    load: async () => ({ groups: (await this.provider.validate()) ? await this.loadGroups() : undefined }),
    initial: null,
  });
  private readonly shop = injectRead<Shop | null, boolean | undefined>({
    params: () => !!this.motor.value() || undefined,
    load: () => this.shops.getShop(),
    initial: null,
  });
  private readonly haynes = injectRead<{ account: Integration | null } | null, boolean | undefined>({
    params: () => !!this.motor.value() || undefined,
    load: async () => ({ account: await this.integrations.getIntegrationByShopAndServices('TECHDOC', 'HAYNES') }),
    initial: null,
  });
  protected readonly isLoading = computed(() =>
    [this.motor, this.shop, this.haynes, this.outside.integration].some(({ loading }) => loading()),
  );
  protected readonly groups = computed(() => this.motor.value()?.groups ?? []);
  private readonly isChiltonEnable = computed(() =>
    ['United States', 'USA', 'US'].includes(this.shop.value()?.addressCountry ?? ''),
  );
  protected readonly isCardMissing = computed(() => !hasCard(this.outside.integration.value()));

  protected readonly tabs = computed(() => {
    const tabs: { value: Tab; label: string }[] = [{ value: 'haynes', label: 'Haynes' }];
    if (this.groups().length) tabs.unshift({ value: 'motor', label: 'Motor' });
    if (this.isChiltonEnable()) tabs.push({ value: 'chilton', label: 'Chilton' });
    return tabs;
  });
  protected readonly currentTab = linkedSignal<Tab>(() => {
    const haynes = this.haynes.value();
    const isChilton = !this.motor.value()?.groups && haynes && !haynes.account?.id && this.isChiltonEnable();
    return isChilton ? 'chilton' : this.tabs()[0].value;
  });

  /** The libraries have them, too: nobody needs to hear of it. */
  private async loadGroups(): Promise<WiringGroup[] | undefined> {
    try {
      return groupDiagrams(await this.client.getDiagrams(this.vehicleInput));
    } catch {
      return undefined;
    }
  }

  protected getQueryParams(name: string): Params {
    return { name, ...this.vehicleInput };
  }

  protected openData(entry: TechDocResult): void {
    this.outside.open(entry);
  }
}
