/*
 * Lists the specification categories of the car in the address, each in its own panel. Only the
 * list is loaded here; the panels get the same query parameters and fetch their lines themselves,
 * the first at once and the others when opened. An empty or failed list ends in the empty box,
 * which can ask again.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute, type Params } from '@angular/router';
import { injectRead } from '#core/read';
import type { SpecificationCategory } from '#model/techdoc';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { RepairSpecificationService } from '../clients/repair-specification.service';
import { vehicleTitle } from '../vehicle-query';
import { SpecificationDataComponent } from './specification-data.component';

/** Torques, clearances and pressures of a car, a panel for each of its systems. */
@Component({
  selector: 'kvx-specification',
  imports: [EmptyComponent, InfoButtonComponent, LoadingSpinnerComponent, ScreenComponent, SpecificationDataComponent],
  template: `
    <kvx-screen title="ERROR.DOCS.REPAIR_SPEC" [subtitle]="title">
      @if (specifications.loading()) {
        <kvx-loading-spinner />
      } @else {
        @for (category of specifications.value(); track category.id) {
          <kvx-specification-data
            class="card flush"
            [category]="category"
            [vehicleInput]="vehicleInput"
            [isOpenAtFirst]="$first"
          />
        } @empty {
          <kvx-empty
            class="card"
            text="LBL.SPEC_MAIN_PAGE.SPECS_NOT_FOUND"
            [failed]="specifications.failed()"
            (again)="specifications.reload()"
          />
        }
      }
      <kvx-info-button screenFooter />
    </kvx-screen>
  `,
  styleUrl: '../page.scss',
})
export class SpecificationComponent {
  private readonly client = inject(RepairSpecificationService);
  /**
   * Taken once, when the screen is created, so the title, the list and the panels all speak of the
   * same car; a later change of the query alone is not followed.
   */
  protected readonly vehicleInput: Params = inject(ActivatedRoute).snapshot.queryParams;
  protected readonly title = vehicleTitle(this.vehicleInput);

  protected readonly specifications = injectRead<SpecificationCategory[], boolean>({
    // A constant, since the request depends on nothing that changes while the screen is open.
    params: () => true,
    // A missing answer becomes an empty list, so the template has something to loop over and falls
    // to its empty box.
    load: async () => (await this.client.getSpecification(this.vehicleInput)) ?? [],
    initial: [],
  });
}
