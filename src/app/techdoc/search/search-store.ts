import { computed, DestroyRef, inject, Injectable, signal, untracked } from '@angular/core';
import { ActivatedRoute, type Params } from '@angular/router';
import { VehicleService } from '#core/clients/vehicle.service';
import { PlatformService } from '#core/device/platform.service';
import { injectRead } from '#core/read';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslateService } from '#core/translate/translate.service';
import type { TechDocResult, TechDocSearchRequest, TechDocType } from '#model/techdoc';
import type { Vehicle } from '#model/vehicle';
import { RepairDocService } from '../clients/repair-doc.service';
import { TechDocService } from '../clients/tech-doc.service';
import { DocumentationExtension } from '../extension/documentation-extension';
import { hasCard, OutsideDocuments } from '../extension/outside-documents';
import { getEngineString } from '../hub/engine-string';
import { DocumentRoads } from '../roads';
import { vehicleFields } from '../vehicle-query';
import { type Entry, prepareEntry } from './entry';
import { sourcesFor } from './modes';

const PAGE_SIZE = 8;

interface Search {
  request: TechDocSearchRequest;
  /** Not the one that the screen began with. */
  isTyped: boolean;
}

/** One search of documents for one car; its kind is settled when the screen opens. */
@Injectable()
export class SearchStore {
  private readonly documents = inject(RepairDocService);
  private readonly provider = inject(TechDocService);
  private readonly vehicles = inject(VehicleService);
  private readonly storage = inject(LocalStorageService);
  private readonly references = inject(ReferenceService);
  private readonly translate = inject(TranslateService);
  private readonly platform = inject(PlatformService);
  private readonly extension = inject(DocumentationExtension);
  private readonly outside = inject(OutsideDocuments);
  private readonly roads = inject(DocumentRoads);
  private readonly screen = inject(DestroyRef);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  /** On the way back all is as it was. */
  private readonly former = this.roads.state().search;

  readonly type = this.former?.type ?? this.wantedType();
  readonly keyword = signal(this.former?.keyword ?? this.wantedKeyword());
  private readonly beginning = this.keyword();
  readonly chosen = signal<ReadonlySet<string>>(new Set(this.former?.sources ?? this.storedSources()));

  private readonly vehicleId = Number(this.query.get('vehicleId')) || null;
  readonly isFromRepair = !!this.vehicleId;
  private readonly start = injectRead<{ vehicle: Params; isShowMotor: boolean } | null, boolean>({
    params: () => true,
    load: async () => {
      const [vehicle, isShowMotor] = await Promise.all([this.findVehicle(), this.provider.validate()]);
      return { vehicle, isShowMotor };
    },
    initial: null,
  });
  readonly vehicle = computed(() => this.start.value()?.vehicle ?? {});
  readonly sources = computed(() =>
    sourcesFor(
      this.references.getReferences('TECHDOC.FILTER_SOURCE'),
      this.type,
      this.start.value()?.isShowMotor ?? false,
    ),
  );

  private readonly asked = signal<{ keyword: string } | undefined>(undefined);
  /** Has to wait for the car. */
  private readonly search = computed<Search | undefined>(() => {
    const asked = this.asked();
    const keyword = asked?.keyword ?? this.beginning;
    if (!this.start.value() || !(asked || keyword)) return undefined;
    return { request: untracked(() => this.requestFor(keyword)), isTyped: !!asked };
  });
  private readonly found = injectRead<TechDocResult[], Search | undefined>({
    params: () => this.search(),
    load: (search) => this.load(search),
    initial: [],
  });

  readonly isLoading = computed(() => this.start.loading() || this.found.loading());
  readonly failed = computed(() => this.start.failed() || this.found.failed());
  readonly wasLoading = computed(() => !!this.search());
  private readonly limit = signal(this.former?.shown ?? PAGE_SIZE);
  readonly hasMoreDocs = computed(() => this.found.value().length > this.limit());
  readonly techDocs = computed<Entry[]>(() => {
    const options = {
      keyword: this.search()?.request.keyword ?? '',
      equipment: {
        isDevice: this.platform.isDevice(),
        isChrome: this.extension.isChrome,
        hasExtension: this.extension.existExt(),
        hasCard: hasCard(this.outside.integration.value()),
      },
      absoluteUrl: AppConstants.absoluteUrl,
      translate: (key: string) => this.translate.translateRef(key),
    };
    return this.found
      .value()
      .slice(0, this.limit())
      .map((result) => prepareEntry(result, options));
  });
  /** The entry from which somebody comes back. */
  readonly opened = this.former?.opened;

  constructor() {
    this.keep();
  }

  private wantedType(): TechDocType {
    const type = this.query.get('type');
    if (this.storage.getLocationsMode() || type === 'componentLocation') return 'COMPONENT_LOCATION';
    if (this.storage.getDtcMode() || type === 'obd') return 'OBD';
    return this.storage.getTsbMode() || type === 'repairSpecs' ? 'BULLETIN' : 'REPAIR_MANUAL';
  }

  private wantedKeyword(): string {
    return this.storage.getTechDocSearchKeyword() || decoded(this.query.get('keyword') ?? '');
  }

  private storedSources(): string[] {
    const stored = this.storage.get('techDocSearchFilters')?.data ?? [];
    return stored.filter(({ checked }) => checked).map(({ code }) => code);
  }

  private async findVehicle(): Promise<Params> {
    if (this.vehicleId) {
      const vehicle = await this.vehicles.getVehicleById(this.vehicleId);
      return { ...vehicleFields(vehicle), engine: engineOf(vehicle) };
    }
    const stored = this.storage.getTechDocVehicle();
    const engine = this.query.get('engine') || getEngineString(stored?.engineObject);
    if (stored) return { ...vehicleFields(stored), engine };
    const names = ['modelYear', 'modelMake', 'modelName', 'modelTrim'];
    const isWhole = names.every((name) => this.query.get(name));
    const vehicle = isWhole ? Object.fromEntries(names.map((name) => [name, this.query.get(name)])) : {};
    this.storage.setTechDocVehicle({ ...vehicle, engine });
    return { ...vehicle, engine };
  }

  private requestFor(keyword: string): TechDocSearchRequest {
    const { modelYear, modelMake, modelName, modelTrim, engine, ...more } = this.vehicle();
    const { engineCode, submodel, transmissionType, driveType } = more;
    const isLocation = this.type === 'COMPONENT_LOCATION';
    const source = this.sources()
      .filter(({ code }) => this.chosen().has(code))
      .map(({ code }) => code);
    return {
      modelYear,
      modelMake,
      modelName,
      modelTrim,
      keyword: keyword || null,
      source: isLocation ? ['MOTOR'] : source,
      type: [this.type],
      // Another engine of the same model has other jobs, and other figures.
      ...((engine || isLocation) && { engine }),
      ...(engineCode && { engineCode, submodel, transmissionType, driveType }),
    };
  }

  private async load(search: Search): Promise<TechDocResult[]> {
    const { request, isTyped } = search;
    const { result = [] } = await this.documents.getTechDocs(request);
    const code = result[0]?.dtc?.code;
    const isWanted = isTyped && search === this.search() && !this.screen.destroyed;
    if (isWanted && this.type === 'OBD' && result.length === 1 && code === request.keyword?.toUpperCase()) {
      this.keep(0);
      void this.roads.open(['/main/obdcode', code], { ...this.vehicle(), index: 0, flag: true });
    }
    return result;
  }

  run(keyword = this.keyword()): void {
    this.asked.set({ keyword });
    this.limit.set(PAGE_SIZE);
    if (keyword) this.storage.setTechDocSearchKeyword(keyword);
    else this.storage.removeTechDocSearchKeyword();
    const data = this.sources().map(({ code, label }) => ({ desc: label, code, checked: this.chosen().has(code) }));
    this.storage.setTechDocSearchFilters({ isChosen: false, data });
    this.keep();
  }

  again(): void {
    if (this.start.failed()) this.start.reload();
    else this.found.reload();
  }

  getDocs(): void {
    this.limit.update((limit) => limit + PAGE_SIZE);
    this.keep();
  }

  toggle(source: string): void {
    this.chosen.update((chosen) => {
      const next = new Set(chosen);
      if (!next.delete(source)) next.add(source);
      return next;
    });
  }

  cleanFilter(): void {
    this.chosen.set(new Set());
  }

  openData({ data }: Entry, index: number): void {
    this.keep(index);
    if (this.outside.open(data)) return;
    const { type, source, id } = data;
    const request = this.search()!.request;
    if (type === 'obd') {
      const flag = id === request.keyword?.toUpperCase();
      void this.roads.open(['/main/obdcode', id], { ...this.vehicle(), index, flag, source });
    } else if (type === 'component_location') void this.roads.open(['/main/component-location', id], { ...request });
    else if (source === 'MOTOR') void this.roads.open(['/main/repair-manuals', id], this.vehicle());
  }

  private keep(opened?: number): void {
    const keyword = this.asked()?.keyword ?? this.keyword();
    this.roads.keep({ type: this.type, keyword, sources: [...this.chosen()], shown: this.limit(), opened });
  }
}

/** A lone "%" is no reason to show nothing. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

const engineOf = ({ engineSize, engineConfiguration, engineCylinders }: Vehicle) =>
  getEngineString({
    size: String(engineSize ?? ''),
    configuration: engineConfiguration ?? '',
    cylinders: String(engineCylinders ?? ''),
  });
