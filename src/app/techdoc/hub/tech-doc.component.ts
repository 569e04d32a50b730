/*
 * Shows what can be read about a car model as tiles and leads to the screen behind the chosen one.
 * A click goes through open(), which asks for a filled vehicle, stores it and, for tiles that
 * depend on the engine, first settles which engine is meant. The vehicle lives in vehicleInput and
 * is copied to the storage, because some screens get it in their address and others look for it
 * there. The check of the data provider decides whether its own tiles are listed.
 */
import { Component, computed, DestroyRef, inject, linkedSignal } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import type { VehicleInputModel } from '#model/vehicle';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import type { IconName } from '#shared/icon/icons';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { KnownCarService } from '#shared/vehicle-config/known-car.service';
import { VehicleInputComponent } from '#shared/vehicle-input/vehicle-input.component';
import { TechDocService } from '../clients/tech-doc.service';
import { techDocHelp } from '../help';
import { getEngineString } from './engine-string';

/**
 * The flags work at different times: isMotor decides whether the tile is listed, isOfEngine what
 * must happen between the click and open().
 */
interface Tile {
  label: string;
  icon: IconName;
  open: () => Promise<boolean>;
  /** Another engine of the model has other figures there. */
  isOfEngine?: boolean;
  /** Only with the data provider. */
  isMotor?: boolean;
  /** The guided tour points at it. */
  id?: string;
}

/** All that is known of a car model, one tile a kind. */
@Component({
  selector: 'kvx-tech-doc',
  imports: [
    IconComponent,
    InfoButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ScreenComponent,
    StartsHereDirective,
    VehicleInputComponent,
  ],
  templateUrl: './tech-doc.component.html',
  styleUrls: ['../page.scss', './tech-doc.component.scss'],
})
export class TechDocComponent {
  private readonly client = inject(TechDocService);
  private readonly storage = inject(LocalStorageService);
  private readonly messages = inject(MessageModalService);
  private readonly router = inject(Router);
  private readonly documents = inject(DocumentSearch);
  private readonly known = inject(KnownCarService);
  private readonly screen = inject(DestroyRef);
  private readonly task = injectTask();

  protected readonly videoHelpButtons = techDocHelp;
  /**
   * Starts from the stored vehicle and stays writable, which settleEngine() needs to put in the
   * engine it found.
   */
  protected readonly vehicleInput = linkedSignal(() => this.storedVehicle());
  private readonly check = injectRead({
    params: () => true,
    load: () => this.client.validate(),
    initial: false,
  });
  protected readonly isLoading = this.check.loading;

  /**
   * Each open is an arrow function, so the vehicle is read at the click and not when this list is
   * built.
   */
  private readonly allTiles: Tile[] = [
    {
      label: 'LBL.DOCS.REPAIR_MANUALS',
      icon: 'menu_book',
      open: () => this.goToTechDoc(),
      id: 'tour-techdoc-open-repair-doc',
      isOfEngine: true,
    },
    { label: 'LBL.DOCS.TECH_BULLETINS', icon: 'campaign', open: () => this.goToTSB() },
    { label: 'LBL.DOCS.DIAGRAMS', icon: 'schema', open: () => this.goToWiringDiagram(), isOfEngine: true },
    { label: 'LBL.DOCS.OBD', icon: 'troubleshoot', open: () => this.goToObd(), isOfEngine: true },
    {
      label: 'LBL.DOCS.REPAIR_SPEC',
      icon: 'build',
      open: () => this.goToSpecification(),
      isOfEngine: true,
      isMotor: true,
    },
    { label: 'LBL.DOCS.FLUIDS', icon: 'oil_barrel', open: () => this.goToSpecFluid() },
    { label: 'LBL.DOCS.TIRES', icon: 'tire_repair', open: () => this.goToSpecTiresAndWheels() },
    { label: 'LBL.DOCS.SPECS', icon: 'straighten', open: () => this.goToSpec() },
    {
      label: 'LBL.DOCS.LOCATION',
      icon: 'location_on',
      open: () => this.goToLocation(),
      isOfEngine: true,
      isMotor: true,
    },
    { label: 'LBL.DOCS.AUTO_PARTS', icon: 'package_2', open: () => this.goToAutoParts() },
    { label: 'LBL.DOCS.LABORS', icon: 'timer', open: () => this.goToEstimate() },
    { label: 'LBL.DOCS.MAINTENANCE', icon: 'event_repeat', open: () => this.goToMaintenance() },
  ];
  /**
   * The check starts as false, so tiles with isMotor are left out until validate() has answered
   * true, and then join the others in their listed place.
   */
  protected readonly tiles = computed(() => this.allTiles.filter(({ isMotor }) => !isMotor || this.check.value()));

  constructor() {
    // Modes and filters are kept in the storage and outlast the screen that set them, so the hub
    // clears them each time it is created.
    this.storage.setTsbMode(false);
    this.storage.setDtcMode(false);
    this.storage.setLocationsMode(false);
    this.storage.removeTechDocSearchFilters();
  }

  /**
   * With nothing stored the year is null and the names are empty, which isVehicleFilled() turns
   * down. Only these six fields are taken over; the engine code, submodel, transmission and drive
   * type that settleEngine() stores are not among them.
   */
  private storedVehicle(): VehicleInputModel {
    const { modelYear, modelMake, modelName, modelTrim, engine, engineObject } = this.storage.getTechDocVehicle() ?? {};
    return {
      modelYear: modelYear ?? null,
      modelMake: modelMake ?? '',
      modelName: modelName ?? '',
      modelTrim: modelTrim ?? '',
      engine,
      engineObject,
    };
  }

  protected onChangeVehicle(vehicle: VehicleInputModel): void {
    this.storage.setTechDocVehicle(vehicle);
  }

  protected async open(tile: Tile): Promise<void> {
    // Clicks are ignored while an engine is being settled, so two lookups never run side by side.
    if (this.task.loading()) return;
    if (!this.isVehicleFilled()) {
      this.messages.warning('LBL.MAIN.INFO', 'LBL.DOCS.FILL_VEHICLE');
      return;
    }
    // The engine may have been chosen since the last change.
    this.storage.setTechDocVehicle(this.vehicleInput());
    // A tile that is the same for all engines opens at once. For the others a false answer keeps
    // the user on the hub, with the vehicle already stored.
    if (!tile.isOfEngine || (await this.task.run(() => this.settleEngine()))) void tile.open();
  }

  /** Asks where the model was sold with several, and nobody has told yet. False when that stays open. */
  private async settleEngine(): Promise<boolean> {
    const vehicle = this.vehicleInput();
    const { car, count } = await this.known.find(vehicle, this.screen);
    // No car and a count of 0 means there is nothing to choose from, so the tile opens with the
    // vehicle as it stands. No car and a count of 3 means the choice is still open, so the answer
    // is false.
    if (!car) return !count;
    const { engineCode, submodel, transmissionType, driveType } = car;
    // Missing parts become empty strings, for which getEngineString() gives no text at all. Size
    // 3.5, configuration 'v' and 6 cylinders give '3.5 V6'.
    const engineObject = {
      configuration: car.engineConfiguration ?? '',
      cylinders: String(car.engineCylinders ?? ''),
      size: String(car.engineSize ?? ''),
    };
    const known = { ...vehicle, engineObject, engineCode, submodel, transmissionType, driveType };
    // Both places need the settled engine before the tile opens: vehicleQuery() reads the signal,
    // while other screens read the storage.
    this.vehicleInput.set(known);
    this.storage.setTechDocVehicle(known);
    return true;
  }

  /**
   * The engine is not asked for here, since only some tiles need it and settleEngine() sees to
   * those.
   */
  private isVehicleFilled(): boolean {
    const { modelYear, modelMake, modelName, modelTrim } = this.vehicleInput();
    return !!(modelYear && modelMake && modelName && modelTrim);
  }

  /** As the vehicle stands in an address. */
  private vehicleQuery(): Params {
    // A query parameter can't carry the nested engineObject, so it is taken out and its text put
    // in as engine, in place of any engine text the vehicle had. Half an engine gives an empty
    // string.
    const { engineObject, ...vehicle } = this.vehicleInput();
    return { ...vehicle, engine: getEngineString(engineObject) };
  }

  // Documents. They take the vehicle from the storage where the address has none.

  private goToTechDoc(): Promise<boolean> {
    return this.documents.open('MANUALS', { keyword: '', vehicleId: '' });
  }

  private goToTSB(): Promise<boolean> {
    return this.documents.open('BULLETINS', { keyword: '', vehicleId: '' });
  }

  private goToObd(): Promise<boolean> {
    return this.documents.open('TROUBLE_CODES', this.vehicleQuery());
  }

  private goToLocation(): Promise<boolean> {
    return this.documents.open('LOCATIONS', this.vehicleQuery());
  }

  private goToWiringDiagram(): Promise<boolean> {
    return this.router.navigate(['/main/wiring-diagram'], { queryParams: this.vehicleQuery() });
  }

  private goToSpecification(): Promise<boolean> {
    return this.router.navigate(['/main/repair-specification'], { queryParams: this.vehicleQuery() });
  }

  // Screens that find the vehicle in the storage

  private goToSpecFluid(): Promise<boolean> {
    this.storage.setDataDocsVehicle(this.vehicleInput());
    // The filter is stored before the navigation, so it is in place when the fluids screen starts.
    this.storage.setDocsSpecFilter({ system: [], crossGroup: 'F' });
    return this.router.navigate(['/main/fluids']);
  }

  private goToSpecTiresAndWheels(): Promise<boolean> {
    this.storage.setDocsSpecFilter({ system: ['WH', 'TR'], crossGroup: '' });
    return this.openWithVehicle('/main/specification');
  }

  private goToSpec(): Promise<boolean> {
    // This screen is also the one behind the tires tile, and only the stored filter tells the two
    // apart. Without writing the empty one, WH and TR from an earlier click would still be there.
    this.storage.setDocsSpecFilter({ system: [], crossGroup: '' });
    return this.openWithVehicle('/main/specification');
  }

  private goToAutoParts(): Promise<boolean> {
    // The part search has its own names for the fields, and a full name besides: make 'A', model
    // 'B', year 2018 and trim 'C' give 'A B, 2018 C'.
    const { modelYear: year, modelMake: make, modelName: model, modelTrim: trim } = this.vehicleInput();
    this.storage.setPartSpecSearchData({
      data: { partNumber: '', manufacturer: '', description: '' },
      vehicle: { model, make, year, trim },
      extra: { vehicleFullName: `${make} ${model}, ${year} ${trim}`, manufacturerNameFull: '' },
    });
    return this.openWithVehicle('/main/partSpecHistory');
  }

  private goToEstimate(): Promise<boolean> {
    return this.openWithVehicle('/main/laborEstimate');
  }

  private goToMaintenance(): Promise<boolean> {
    return this.openWithVehicle('/main/maintenance');
  }

  /**
   * Both writes must come before the navigation, because the address says nothing of the vehicle.
   */
  private openWithVehicle(screen: string): Promise<boolean> {
    this.storage.setDataDocsVehicle(this.vehicleInput());
    this.storage.setIsDocsVehicle(true);
    return this.router.navigate([screen]);
  }
}
