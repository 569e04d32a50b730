/*
 * Fetches the picture of one document and shows it in a small slider, with a spinner while it
 * loads. The client's answer goes through pictureAddress(), whose result is what the slider takes.
 */
import { Component, inject, input } from '@angular/core';
import type { Params } from '@angular/router';
import { injectRead } from '#core/read';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { pictureAddress } from '../clients/provider-data';
import { RepairSpecificationService } from '../clients/repair-specification.service';
import { ImageSliderComponent } from '../slider/image-slider.component';

/** The picture that a line has in place of a value. */
@Component({
  selector: 'kvx-specification-image',
  imports: [ImageSliderComponent, LoadingSpinnerComponent],
  template: `
    @if (image.value(); as image) {
      <kvx-image-slider [images]="image" [needThumbnail]="true" alt="document" />
    } @else if (image.loading()) {
      <kvx-loading-spinner />
    }
  `,
  styles: `
    :host {
      width: 82px;
      height: 82px;
    }
  `,
})
export class SpecificationImageComponent {
  readonly documentId = input.required<string>();
  readonly vehicle = input.required<Params>();
  private readonly client = inject(RepairSpecificationService);

  protected readonly image = injectRead<string, string>({
    // The document alone is the parameter; the vehicle is read only when load runs, as a companion
    // to the request.
    params: () => this.documentId(),
    // The value starts empty, so the template shows no slider before an address has come. A load
    // that ends without one leaves neither slider nor spinner.
    load: async (id) => pictureAddress(await this.client.getDocumentById(id, this.vehicle())),
    initial: '',
  });
}
