import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  signal,
  viewChildren,
} from '@angular/core';
import { MediaService } from '#core/clients/media.service';
import { now } from '#core/server-time';
import type { Concern } from '#model/concern';
import { EmptyComponent } from '#shared/controls/empty.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ConcernGroups } from '#shared/lines/concern-groups.service';
import type { ConcernGroup } from '#shared/lines/rules/concern-groups';
import { RepairStore } from '#shared/repair/repair-store';
import { ConcernComponent } from './concern.component';

/** The requests of the customer, and what falls due on the vehicle. */
@Component({
  selector: 'kvx-concern-list',
  imports: [ConcernComponent, EmptyComponent, IconButtonComponent, LabelEditComponent],
  templateUrl: './concern-list.component.html',
  styleUrl: './concern-list.component.scss',
})
export class ConcernListComponent {
  protected readonly repair = inject(RepairStore);
  protected readonly groups = inject(ConcernGroups);
  /** Created here, and neither described nor deleted since. It can be typed before the server has answered. */
  protected readonly added = signal<ConcernGroup | null>(null);
  protected readonly others = computed(() => {
    const id = this.added()?.concerns[0].id;
    return this.groups.all().filter(({ concerns }) => concerns[0].id !== id);
  });
  private readonly cards = viewChildren(ConcernComponent);

  constructor() {
    // For a photo that changes, its finished order was taken up again.
    const photos = inject(MediaService).subscribe(() => this.repair.isFinished() && void this.repair.recalculate());
    inject(DestroyRef).onDestroy(() => photos.unsubscribe());
    const changed = () => this.cards().filter((card) => card.isChanged());
    this.repair.concerns.isTyped = (id) => changed().some((card) => card.concern().id === id);
    const unsaved = injectUnsaved('concerns', {
      isChanged: () => changed().length > 0,
      save: async () => (await Promise.all(changed().map((card) => card.updateConcern()))).every(Boolean),
      draft: () => changed().map((card) => ({ id: card.concern().id, text: card.text(), seen: card.text.seen() })),
      resume: (drafts) => {
        for (const card of this.cards()) {
          const { id, issueDescription } = card.concern();
          // A new one has its id by now, and still no text.
          const draft = drafts.find((other) => (other.id ? other.id === id : !issueDescription));
          if (draft) card.edit(draft.text, draft.seen);
        }
      },
    });
    const injector = inject(Injector);
    const whenRead = effect(() => {
      if (!this.repair.concerns.all()) return;
      whenRead.destroy();
      afterNextRender(() => unsaved.resume(), { injector });
    });
  }

  protected createConcern(): void {
    if (!this.repair.mayUpdate()) return;
    const { id: repairId, vehicleId } = this.repair.repair()!;
    const concern: Concern = {
      id: 0,
      vehicleId,
      repairId,
      sourceType: 'S',
      status: 'P',
      groupCode: 'O',
      importance: '0',
      issueDescription: '',
      issueImage1: null,
      issueImage2: null,
      dueDate: now(),
      dueMileage: null,
      dueMileageDate: null,
      maintenanceId: null,
    };
    this.added.set({ concerns: [concern] });
  }
}
