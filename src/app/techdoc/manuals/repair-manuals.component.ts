/*
 * Loads a service manual by the id in the address and prepares its procedures for the template:
 * intro, steps with their figures, leftover pictures and outro. The pictures come through a second
 * read that takes the loaded manual as its input, so the text is there before them. procedures
 * draws on both reads and is worked out again when the pictures arrive.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectRead } from '#core/read';
import type { ServiceManual } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { BackToSearchComponent } from '../back-to-search.component';
import { injectPictures } from '../clients/provider-data';
import { RepairManualsService } from '../clients/repair-manuals.service';
import { ImageSliderComponent } from '../slider/image-slider.component';
import { vehicleOf, vehicleTitle } from '../vehicle-query';
import { figuresOf, leftPictures } from './figures';

/** How a repair is done, step by step. */
@Component({
  selector: 'kvx-repair-manuals',
  imports: [
    BackToSearchComponent,
    EmptyComponent,
    ImageSliderComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    ScreenComponent,
  ],
  templateUrl: './repair-manuals.component.html',
  styleUrls: ['../page.scss', './repair-manuals.component.scss'],
})
export class RepairManualsComponent {
  private readonly client = inject(RepairManualsService);
  private readonly loadPictures = injectPictures();
  private readonly route = inject(ActivatedRoute).snapshot;

  /**
   * The assertion holds only under a route that has an id parameter.
   */
  private readonly id = this.route.paramMap.get('id')!;
  private readonly vehicle = vehicleOf(this.route.queryParams);
  protected readonly title = vehicleTitle(this.vehicle);

  protected readonly manual = injectRead<ServiceManual | null, boolean>({
    params: () => true,
    load: () => this.client.getProceduresById(this.id, this.vehicle),
    initial: null,
  });
  /** Nobody waits for them before reading. */
  protected readonly pictures = injectRead<Map<string, string>, ServiceManual | undefined>({
    // The value is null until the manual has come, and undefined stands for that here, so load can
    // count on a manual.
    params: () => this.manual.value() ?? undefined,
    load: ({ procedures }) => {
      // The ids of all procedures go into one list, and the Set below drops repeats, so a picture
      // used in two procedures is asked for once: ['a', 'b', 'a'] becomes ['a', 'b'].
      const ids = (procedures ?? []).flatMap(({ documents }) => (documents ?? []).map(({ id }) => id));
      return this.loadPictures([...new Set(ids)], (id) => this.client.getDocumentsById(id, this.vehicle));
    },
    initial: new Map(),
  });
  protected readonly procedures = computed(() =>
    this.manual.value()?.procedures?.map((procedure) => {
      const { intro, steps, outro } = procedure.data;
      // These ids are known with the text, before any picture is. With two ids left and one
      // picture loaded, isPictured is true and pictures holds one entry, because flatMap() drops
      // the empty list of the other.
      const left = leftPictures(procedure);
      return {
        intro,
        steps: (steps ?? []).map((step) => ({ ...step, figures: figuresOf(step, procedure) })),
        isPictured: !!left.length,
        pictures: left.flatMap((id) => this.pictures.value().get(id) ?? []),
        outro,
      };
    }),
  );
}
