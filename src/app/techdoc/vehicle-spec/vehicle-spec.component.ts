import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { SpecificationService } from '#core/clients/specification.service';
import { VehicleConfigService } from '#core/clients/vehicle-config.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { VehicleConfig } from '#model/vehicle';
import type { SpecificationFilter, SpecificationSystem } from '#model/vehicle-specification';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { VehicleBandComponent } from '#shared/vehicle-band/vehicle-band.component';
import { BackToRepairComponent } from '../back-to-repair.component';
import { techDocHelp } from '../help';
import { injectSubject } from '../subject';
import { PanelComponent } from './panel.component';
import { configurationTitle, type SpecificationPanel, toPanels } from './panels';

interface Specifications {
  panels: SpecificationPanel[];
  /** What was chosen for the car, one configuration a system. */
  configs: VehicleConfig[];
}

/** What a car is built of. For a customer's car the right configuration of each system is chosen here once. */
@Component({
  selector: 'kvx-vehicle-spec',
  imports: [
    BackToRepairComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PanelComponent,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
    VehicleBandComponent,
  ],
  templateUrl: './vehicle-spec.component.html',
  styleUrl: '../page.scss',
  styles: `
    button {
      margin-left: auto;
    }
    @media (max-width: 700px) {
      button {
        padding: 0 8px;
      }
      button kvx-label-edit {
        position: absolute;
        width: 1px;
        height: 1px;
        overflow: hidden;
        clip-path: inset(50%);
      }
    }
  `,
})
export class VehicleSpecComponent {
  private readonly client = inject(SpecificationService);
  private readonly configs = inject(VehicleConfigService);
  private readonly filter = inject(LocalStorageService).getDocsSpecFilter();
  protected readonly vehicleId = Number(inject(ActivatedRoute).snapshot.paramMap.get('vehicleId')) || null;
  protected readonly subject = injectSubject(this.vehicleId);
  protected readonly videoHelpButtons = techDocHelp;
  protected readonly pageTitle = this.titleOf();

  protected readonly specifications = injectRead<Specifications, SpecificationFilter | undefined>({
    params: () => this.requestData(),
    load: async (request) => {
      const configs = this.vehicleId ? await this.configs.getConfigByVehicle(this.vehicleId) : [];
      const groups = await this.client.filterSpecification(request);
      const panels = toPanels(groups, (head, group) =>
        configurationTitle(this.client.getDescription(head), this.client.diffOfConf(head, group)),
      );
      return { configs, panels };
    },
    initial: { panels: [], configs: [] },
  });
  protected readonly panels = computed(() => this.specifications.value().panels);

  private readonly collapsed = signal<ReadonlySet<SpecificationSystem>>(new Set());
  protected readonly isCollapsedAll = computed(() => this.panels().every(({ system }) => this.isCollapsed(system)));

  private titleOf(): string {
    if (this.vehicleId || !this.filter) return 'LBL.DOCS.SPECS';
    if (this.filter.system.length) return 'LBL.DOCS.TIRES';
    return this.filter.crossGroup === 'F' ? 'LBL.DOCS.FLUIDS' : 'LBL.DOCS.SPECS';
  }

  private requestData(): SpecificationFilter | undefined {
    if (this.vehicleId) return { vehicleId: this.vehicleId, system: [] };
    const { lookedUp } = this.subject;
    if (!lookedUp) return undefined;
    return {
      vehicleYear: lookedUp.modelYear,
      vehicleMake: lookedUp.modelMake,
      vehicleModel: lookedUp.modelName,
      vehicleTrim: lookedUp.modelTrim,
      system: (this.filter?.system ?? []) as SpecificationSystem[],
      crossGroup: this.filter?.crossGroup ?? '',
    };
  }

  /** The first one counts. */
  protected configOf(system: SpecificationSystem): VehicleConfig | undefined {
    return this.specifications.value().configs.find((config) => config.system === system);
  }

  protected isCollapsed(system: SpecificationSystem): boolean {
    return this.collapsed().has(system);
  }

  protected collapse(system: SpecificationSystem, isCollapsed: boolean): void {
    this.collapsed.update((systems) => {
      const next = new Set(systems);
      if (isCollapsed) next.add(system);
      else next.delete(system);
      return next;
    });
  }

  protected collapseAll(): void {
    this.collapsed.set(new Set(this.isCollapsedAll() ? [] : this.panels().map(({ system }) => system)));
  }
}
