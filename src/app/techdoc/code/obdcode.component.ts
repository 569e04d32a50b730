import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectRead } from '#core/read';
import type { CodeRepairInformation, TroubleCodeRecord } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { ObdcodeService } from '../clients/obdcode.service';
import { pictureAddress } from '../clients/provider-data';
import { TechDocService } from '../clients/tech-doc.service';
import { DocumentRoads } from '../roads';
import { ImageSliderComponent } from '../slider/image-slider.component';
import { vehicleOf, vehicleTitle } from '../vehicle-query';
import { chooseDtc } from './choose-dtc';

type Tab = 'DESCRIPTION' | 'REPAIR' | 'SYMBOLS' | 'CAUSES';

/** What a trouble code means on a car, and how it is mended. */
@Component({
  selector: 'kvx-obdcode',
  imports: [
    EmptyComponent,
    IconComponent,
    ImageSliderComponent,
    InfoButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ScreenComponent,
    SegmentsComponent,
  ],
  templateUrl: './obdcode.component.html',
  styleUrls: ['../page.scss', '../document.scss', './obdcode.component.scss'],
})
export class ObdcodeComponent {
  private readonly client = inject(ObdcodeService);
  private readonly provider = inject(TechDocService);
  private readonly documents = inject(DocumentSearch);
  private readonly roads = inject(DocumentRoads);
  private readonly route = inject(ActivatedRoute).snapshot;

  private readonly code = this.route.paramMap.get('obdcode')!;
  private readonly query = this.route.queryParams;
  protected readonly vehicle = this.readVehicle();
  protected readonly title = vehicleTitle(this.vehicle);

  protected readonly result = injectRead<{ dtc?: TroubleCodeRecord } | null, boolean>({
    params: () => true,
    load: async () => {
      const { index, flag, source } = this.query;
      const { result = [] } = await this.client.getDtcCode(this.code, this.vehicle, source ? [source] : []);
      return { dtc: chooseDtc(result, Number(index) || 0, flag === 'true') };
    },
    initial: null,
  });
  protected readonly dtc = computed(() => this.result.value()?.dtc);
  protected readonly repairData = injectRead<CodeRepairInformation | null, boolean | undefined>({
    params: () => !!this.result.value() || undefined,
    load: async () => ((await this.provider.validate()) ? this.client.getRepairDTC(this.code, this.vehicle) : null),
    initial: null,
  });
  protected readonly pictures = computed(() =>
    (this.repairData.value()?.documents ?? []).map(({ body }) => pictureAddress(body)),
  );

  protected readonly tab = signal<Tab>('REPAIR');
  protected readonly tabs = computed(() => {
    const { description, symptom, cause } = this.dtc() ?? {};
    const all: [Tab, string, unknown][] = [
      ['DESCRIPTION', 'LBL.DIAGNOSTIC_CONNECT.DESCRIPTION', description],
      ['REPAIR', 'Repair', true],
      ['SYMBOLS', 'LBL.DIAGNOSTIC_CONNECT.SYMBOLS', symptom],
      ['CAUSES', 'LBL.DIAGNOSTIC_CONNECT.CAUSES', cause],
    ];
    return all.filter(([, , isThere]) => isThere).map(([value, label]) => ({ value, label }));
  });
  protected readonly lines = computed(() => {
    const { symptom = [], cause = [] } = this.dtc() ?? {};
    return this.tab() === 'SYMBOLS' ? symptom : cause;
  });

  private readVehicle() {
    const { index: _index, flag: _flag, source: _source, type: _type, ...vehicle } = vehicleOf(this.query);
    return vehicle;
  }

  /** How such a repair is done, with its figures. */
  protected openManuals(keyword: string): void {
    this.documents.prepare('MANUALS');
    void this.roads.open(['/main/repairdoc'], { keyword, vehicleId: this.query.id ?? '' });
  }
}
