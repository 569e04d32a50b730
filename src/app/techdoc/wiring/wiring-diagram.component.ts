import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectRead } from '#core/read';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { pictureAddress } from '../clients/provider-data';
import { WiringDiagramService } from '../clients/wiring-diagram.service';
import { ImageSliderComponent } from '../slider/image-slider.component';
import { vehicleOf, vehicleTitle } from '../vehicle-query';

/** One diagram, in as many pictures as it takes. */
@Component({
  selector: 'kvx-wiring-diagram',
  imports: [EmptyComponent, ImageSliderComponent, InfoButtonComponent, LoadingSpinnerComponent, ScreenComponent],
  template: `
    <kvx-screen [title]="title" [subtitle]="vehicleTitle">
      @if (images.loading()) {
        <kvx-loading-spinner />
      } @else if (images.failed()) {
        <kvx-empty class="card" [failed]="true" (again)="images.reload()" />
      } @else {
        <kvx-image-slider class="card" [images]="images.value()" alt="document" />
      }
      <kvx-info-button screenFooter />
    </kvx-screen>
  `,
  styleUrl: '../page.scss',
})
export class WiringDiagramComponent {
  private readonly client = inject(WiringDiagramService);
  private readonly route = inject(ActivatedRoute).snapshot;
  protected readonly title = this.route.queryParams.name || 'Wiring diagram';
  protected readonly vehicleTitle = vehicleTitle(this.route.queryParams);

  protected readonly images = injectRead<string[], number>({
    params: () => Number(this.route.paramMap.get('id')),
    load: async (id) => {
      const vehicle = vehicleOf(this.route.queryParams);
      const documents = await this.client.getDocumentsByApplicationId(id, vehicle);
      const pictures = await Promise.all(
        documents.map((document) => this.client.getDocumentById(document.id, vehicle)),
      );
      return pictures.map(pictureAddress);
    },
    initial: [],
  });
}
