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
  imports: [BackToSearchComponent, EmptyComponent, ImageSliderComponent, LoadingSpinnerComponent, ScreenComponent],
  templateUrl: './repair-manuals.component.html',
  styleUrls: ['../page.scss', './repair-manuals.component.scss'],
})
export class RepairManualsComponent {
  private readonly client = inject(RepairManualsService);
  private readonly loadPictures = injectPictures();
  private readonly route = inject(ActivatedRoute).snapshot;

  private readonly id = this.route.paramMap.get('id')!;
  private readonly vehicle = vehicleOf(this.route.queryParams);
  protected readonly title = vehicleTitle(this.vehicle);

  protected readonly manual = injectRead<(ServiceManual & { pictures: Map<string, string> }) | null, boolean>({
    params: () => true,
    load: async () => {
      const manual = await this.client.getProceduresById(this.id, this.vehicle);
      const ids = (manual.procedures ?? []).flatMap(({ documents }) => (documents ?? []).map(({ id }) => id));
      const pictures = await this.loadPictures([...new Set(ids)], (id) =>
        this.client.getDocumentsById(id, this.vehicle),
      );
      return { ...manual, pictures };
    },
    initial: null,
  });
  protected readonly procedures = computed(() =>
    this.manual.value()?.procedures?.map((procedure) => ({
      intro: procedure.data.intro,
      steps: (procedure.data.steps ?? []).map((step) => ({ ...step, figures: figuresOf(step, procedure) })),
      pictures: leftPictures(procedure).flatMap((id) => this.manual.value()!.pictures.get(id) ?? []),
      outro: procedure.data.outro,
    })),
  );
}
