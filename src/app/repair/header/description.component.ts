import { Component, computed, inject, signal } from '@angular/core';
import { DistancePipe } from '#core/distance.pipe';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { vehicleName } from '#model/names';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { RepairStore } from '#shared/repair/repair-store';
import { HeaderComponent } from './header.component';
import { TagsComponent } from './tags.component';

/** The car and what it is here for, in one line that opens to everything else about them. */
@Component({
  selector: 'kvx-description',
  imports: [DistancePipe, HeaderComponent, IconComponent, LabelEditComponent, TagsComponent],
  template: `
    <div class="strip">
      <button type="button" class="car" [attr.aria-expanded]="isOpen()" (click)="toggleHeader()">
        <kvx-icon [name]="isOpen() ? 'keyboard_arrow_up' : 'keyboard_arrow_down'" />
        <span class="sign" [class.nobody]="!hasOwner()">
          <kvx-icon name="directions_car" />
          @if (hasOwner() && store.repair()?.insuranceCompany) {
            <small>INS</small>
          }
        </span>
        <span class="name">
          <strong>{{ title() }}</strong>
          @if (odometer(); as odometer) {
            &ngsp;<span class="mute">{{ odometer | distance }}&nbsp;{{ distanceUnit }}</span>
          }
        </span>
        <kvx-label-edit class="more" [ref]="isOpen() ? 'LBL.REPAIR.LESS' : 'LBL.REPAIR.MORE'" />
      </button>
      <kvx-tags />
    </div>
    @if (isOpen()) {
      <kvx-header animate.enter="appear" />
    }
  `,
  styleUrl: './description.component.scss',
  host: { class: 'card' },
})
export class DescriptionComponent {
  protected readonly store = inject(RepairStore);
  protected readonly isOpen = signal(false);
  protected readonly title = computed(() => vehicleName(this.store.vehicle()));
  protected readonly distanceUnit = inject(LocalStorageService).getDistanceUnit();
  /** As its papers say it: a finished order never has one that was read later. */
  protected readonly odometer = computed(() => {
    const repair = this.store.repair();
    return repair?.odometer || (repair?.timeEnded ? null : this.store.vehicle()?.odometer);
  });
  protected readonly hasOwner = computed(() => (this.store.owner()?.id ?? 0) > PLACEHOLDER_OWNER_ID);

  protected toggleHeader(): void {
    this.isOpen.update((isOpen) => !isOpen);
  }
}
