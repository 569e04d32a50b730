/*
 * Loads one component location by the id in the address, together with its pictures, and shows a
 * tab for each of its documents. The vehicle, sources and types from the query go along with the
 * requests for the location and its documents. One read brings both, so tabs and picture are
 * worked out from the same value, with selectedTab choosing between the documents.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectRead } from '#core/read';
import type { ComponentLocation } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { BackToSearchComponent } from '../back-to-search.component';
import { ComponentLocationService } from '../clients/component-location.service';
import { injectPictures } from '../clients/provider-data';
import { TechDocService } from '../clients/tech-doc.service';
import { ImageSliderComponent } from '../slider/image-slider.component';
import { vehicleOf, vehicleTitle } from '../vehicle-query';

/** Where a component sits in the car. */
@Component({
  selector: 'kvx-component-location',
  imports: [
    BackToSearchComponent,
    EmptyComponent,
    ImageSliderComponent,
    LoadingSpinnerComponent,
    ScreenComponent,
    SegmentsComponent,
  ],
  templateUrl: './component-location.component.html',
  styleUrls: ['../page.scss', '../document.scss'],
})
export class ComponentLocationComponent {
  private readonly client = inject(ComponentLocationService);
  private readonly provider = inject(TechDocService);
  private readonly loadPictures = injectPictures();
  private readonly route = inject(ActivatedRoute).snapshot;

  /**
   * The assertion holds only under a route that has an applicationId parameter.
   */
  private readonly applicationId = this.route.paramMap.get('applicationId')!;
  /**
   * getAll() keeps repeated parameters: source=a&source=b gives ['a', 'b'], and none gives an
   * empty list.
   */
  private readonly request = {
    ...vehicleOf(this.route.queryParams),
    source: this.route.queryParamMap.getAll('source'),
    type: this.route.queryParamMap.getAll('type'),
  };
  protected readonly vehicle = vehicleTitle(this.route.queryParams);

  protected readonly location = injectRead<(ComponentLocation & { pictures: Map<string, string> }) | null, boolean>({
    params: () => true,
    load: async () => {
      // The provider is asked first; when it says no, the location is not requested and the value
      // stays null, as it was at the start.
      if (!(await this.provider.validate())) return null;
      const location = await this.client.getLocationsById(this.applicationId, this.request);
      // The ids are known only from the location, so the pictures have to come second. A location
      // without documents gives an empty list.
      const ids = (location.documents ?? []).map(({ id }) => id);
      const pictures = await this.loadPictures(ids, (id) => this.client.getDocumentsById(id, this.request));
      return { ...location, pictures };
    },
    initial: null,
  });
  protected readonly selectedTab = signal(0);
  /**
   * A tab's value is the place of its document, and picture looks the document up by that place,
   * so the tabs must keep the order of the documents.
   */
  protected readonly tabs = computed(() =>
    (this.location.value()?.documents ?? []).map(({ caption }, value) => ({ value, label: caption })),
  );
  /**
   * Undefined before loading is done, without documents, and for a document whose picture is not
   * in the map.
   */
  protected readonly picture = computed(() => {
    const { documents, pictures } = this.location.value() ?? {};
    return pictures?.get(documents?.[this.selectedTab()]?.id ?? '');
  });
}
