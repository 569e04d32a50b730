import { inject, Injectable } from '@angular/core';
import type {
  CatalogKeyRequest,
  CatalogNode,
  EstimateCatalogKey,
  EstimateLabor,
  EstimatePart,
  SimilarVehicle,
} from '#model/labor';
import type { MaintenanceRequest, VehicleAttributeFilter } from '#model/maintenance';
import { HttpService } from '../http/http.service';
import { LocalStorageService } from '../storage/local-storage.service';

/** Whose data is asked for: a car of the shop, or a reference vehicle in its place. */
export interface EstimateVehicle {
  vehicleId?: number | null;
  refVehicleId?: number | null;
}

/** The catalog of labor times, and the cars whose times can stand in for another one's. */
@Injectable({ providedIn: 'root' })
export class LaborService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);

  private get language(): string {
    return this.storage.getLanguage() ?? 'EN';
  }

  getEstimateCatalogTree(
    { vehicleId, refVehicleId }: EstimateVehicle,
    searchTerm: string,
    vehicleFilter: VehicleAttributeFilter | null,
  ): Promise<CatalogNode> {
    const request: MaintenanceRequest = {
      vehicleId: vehicleId || null,
      refVehicleId: refVehicleId || null,
      language: this.language,
      searchTerm,
      vehicleFilter,
    };
    return this.http.ask('/estimate/catalog/getTree', request);
  }

  getEstimateLaborByCatalogNew(
    keys: EstimateCatalogKey,
    vehicle: EstimateVehicle,
    vehicleFilter: VehicleAttributeFilter | null,
  ): Promise<EstimateLabor[]> {
    return this.http.ask('/estimate/labor/filter/byKey', requestFor(keys, vehicle, vehicleFilter));
  }

  getEstimatePartsByCatalogNew(
    keys: EstimateCatalogKey,
    vehicle: EstimateVehicle,
    vehicleFilter: VehicleAttributeFilter | null,
  ): Promise<EstimatePart[]> {
    return this.http.ask('/estimate/parts/filter/byKey', requestFor(keys, vehicle, vehicleFilter));
  }

  // What the catalog can be narrowed by

  getEstimateCatalogTreeFilter(vehicle: EstimateVehicle, searchTerm: string): Promise<VehicleAttributeFilter> {
    return this.http.get('/estimate/catalog/getTree/filterOptions', {
      params: { ...known(vehicle), searchTerm, language: this.language },
    });
  }

  /** Those that the car has itself. */
  getFilterOptionsByVehId(vehicleId: number, searchTerm: string): Promise<VehicleAttributeFilter> {
    return this.http.get('/estimate/catalog/getTree/filterOptions/select', {
      params: { vehicleId, searchTerm, language: this.language },
    });
  }

  // Cars that can stand in

  /** The nearest first. */
  getSimilarVehicles(vehicle: EstimateVehicle, searchTerm: string): Promise<SimilarVehicle[]> {
    const search = searchTerm ? { searchTerms: searchTerm, language: this.language } : {};
    return this.http.get('/vehicle/approximateVehicles', { params: { ...known(vehicle), ...search } });
  }

  getVehiclesWithLabors(
    named: { year: string; make: string; model: string; trim: string },
    vehicle: EstimateVehicle,
  ): Promise<SimilarVehicle[]> {
    return this.http.get('/vehicle/laborVehicles', { params: { ...named, version: '4', ...known(vehicle) } });
  }
}

const known = ({ vehicleId, refVehicleId }: EstimateVehicle) => ({
  vehicleId: vehicleId || undefined,
  refVehicleId: refVehicleId || undefined,
});

function requestFor(
  [keyCaty, keySubcaty, keyTitle, keyAction, keyExtension]: EstimateCatalogKey,
  { vehicleId, refVehicleId }: EstimateVehicle,
  vehicleFilter: VehicleAttributeFilter | null,
): CatalogKeyRequest {
  return { keyCaty, keySubcaty, keyTitle, keyAction, keyExtension, vehicleId, refVehicleId, vehicleFilter };
}
