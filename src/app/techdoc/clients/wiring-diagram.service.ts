import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { HttpService } from '#core/http/http.service';
import type { TechDocAnswer, TechDocSearchRequest, WiringDiagram } from '#model/techdoc';
import { LIST_LIFETIME, ProviderData } from './provider-data';

@Injectable({ providedIn: 'root' })
export class WiringDiagramService {
  private readonly http = inject(HttpService);
  private readonly provider = inject(ProviderData);

  getDiagrams(vehicle: Params): Promise<WiringDiagram[]> {
    const key = `wiringGetDiagram${JSON.stringify(vehicle)}`;
    return this.provider.load('/motor/diagrams', vehicle, { key, lifetime: LIST_LIFETIME });
  }

  getDocumentsByApplicationId(applicationId: number, vehicle: Params): Promise<{ id: string }[]> {
    const key = `wiringDocumentsByApplicationId${applicationId}`;
    return this.provider.load(`/motor/diagrams/${applicationId}`, vehicle, { key });
  }

  getDocumentById(documentId: string, vehicle: Params): Promise<string> {
    return this.provider.loadPicture('wiringGetDocumentById', 'WiringDiagrams', documentId, vehicle);
  }

  getDiagramsForHaynes(vehicle: Params): Promise<TechDocAnswer> {
    return this.http.ask('/techdoc/diagrams', diagramsOf(vehicle, 'HN'));
  }

  getDiagramsForChilton(vehicle: Params): Promise<TechDocAnswer> {
    return this.http.ask('/techdoc/search', { ...diagramsOf(vehicle, 'CL'), returnFullContent: true });
  }
}

function diagramsOf({ modelYear, modelMake, modelName, modelTrim }: Params, source: string): TechDocSearchRequest {
  return { modelYear, modelMake, modelName, modelTrim, keyword: '', source: [source], type: ['DIAGRAM'] };
}
