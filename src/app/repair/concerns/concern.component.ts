import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { ConcernService } from '#core/clients/concern.service';
import { InspectionService } from '#core/clients/inspection.service';
import { typedOver } from '#core/edited';
import { DISCARDED, isGone, toApiError, unlessGone } from '#core/http/api-error';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Concern, ConcernSourceType } from '#model/concern';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import type { IconName } from '#shared/icon/icons';
import { ConcernGroups } from '#shared/lines/concern-groups.service';
import { NewLineStore } from '#shared/lines/new-line-store';
import type { ConcernGroup } from '#shared/lines/rules/concern-groups';
import { MediaComponent } from '#shared/media/media.component';
import { RepairStore } from '#shared/repair/repair-store';

const icons: Record<ConcernSourceType, IconName> = {
  S: 'handyman',
  R: 'event_note',
  C: 'build',
  I: 'person',
  N: 'checklist',
  O: 'vital_signs',
};

/** A concern, or maintenance that falls due together, and its way into the lines. */
@Component({
  selector: 'kvx-concern',
  imports: [IconButtonComponent, MediaComponent, PopoverDirective, TranslatePipe],
  templateUrl: './concern.component.html',
  styleUrl: './concern.component.scss',
})
export class ConcernComponent implements OnInit {
  readonly group = input.required<ConcernGroup>();
  readonly isNew = input(false, { transform: booleanAttribute });
  /** The server has it now. */
  readonly created = output<Concern>();
  /** What was new is described or gone. */
  readonly settled = output();

  protected readonly repair = inject(RepairStore);
  private readonly groups = inject(ConcernGroups);
  private readonly newLine = inject(NewLineStore);
  private readonly concerns = inject(ConcernService);
  private readonly inspections = inject(InspectionService);
  private readonly shopId = inject(LocalStorageService).getShopId();
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  protected readonly task = injectTask();
  private readonly popover = viewChild.required(PopoverDirective);
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');

  readonly concern = computed(() => this.group().concerns[0]);
  protected readonly icon = computed(() => icons[this.concern().sourceType]);
  protected readonly isEdit = signal(false);
  /** In edit mode. */
  readonly text = typedOver(() => this.concern().issueDescription);
  /** The server has it; before, only its text can be typed. */
  protected readonly isThere = computed(() => this.concern().id > 0);
  protected readonly mayUpdate = () => this.repair.mayUpdate();
  private creation?: Promise<Concern | undefined>;
  private hasClicked = false;

  protected readonly title = computed(() => this.group().title ?? this.concern().issueDescription);
  protected readonly source = computed(() => `SCHEDULE.SOURCE_TYPE.${this.concern().sourceType}`);
  protected readonly isCrucial = computed(() => Number(this.concern().importance) > 0);
  protected readonly state = computed(() => {
    const { inspectionId, diagnosticId } = this.concern();
    if (!this.group().title && (inspectionId || diagnosticId || this.isCrucial())) return 'is-danger';
    const isLinked = ({ id }: Concern) => this.repair.concerns.linked().has(id) || this.newLine.concernId() === id;
    return this.group().concerns.some(isLinked) ? 'is-success' : 'is-primary';
  });

  ngOnInit(): void {
    if (!this.isNew()) return;
    this.edit();
    this.creation = this.create();
  }

  edit(text = this.concern().issueDescription, seen = this.text.seen()): void {
    this.text.set(text);
    this.text.see(seen);
    this.isEdit.set(true);
    afterNextRender(() => this.field()?.nativeElement.focus(), { injector: this.injector });
  }

  protected drag(event: DragEvent): void {
    event.dataTransfer?.setData('text', this.groups.write(this.group()));
    if (event.dataTransfer) event.dataTransfer.effectAllowed = 'move';
  }

  /** The first click only tells what the second one does. */
  protected click(): void {
    if (this.hasClicked) this.link();
    else this.hasClicked = true;
  }

  protected link(): void {
    this.hasClicked = false;
    this.popover().close();
    if (!this.repair.mayUpdate()) return;
    if (this.group().title) this.newLine.addFromMaintenance(this.group());
    else this.newLine.linkConcernToNew(this.concern(), true);
  }

  private async create(issueDescription = ''): Promise<Concern | undefined> {
    const { id: _none, ...concern } = this.concern();
    const created = await this.task.run(() => this.concerns.createSchedule({ ...concern, issueDescription }));
    if (!created) return undefined;
    this.created.emit(created);
    this.repair.concerns.all.update((concerns) => [created, ...(concerns ?? [])]);
    return created;
  }

  /** Something was typed that the server hasn't got. */
  isChanged(): boolean {
    const isTyped = this.isEdit() && !this.group().title && !!this.text().trim();
    return isTyped && this.text() !== this.concern().issueDescription;
  }

  /** False when the text is still not saved. */
  async updateConcern(): Promise<boolean> {
    if (!this.repair.mayUpdate()) return false;
    const id = this.concern().id || (await this.creation)?.id;
    const issueDescription = this.text();
    const saved = await (id
      ? this.task.run(() => this.change({ id, issueDescription }))
      : (this.creation = this.create(issueDescription)));
    if (!saved) return false;
    this.repair.concerns.all.update((concerns) => concerns?.map((other) => (other.id === saved.id ? saved : other)));
    this.followOrder();
    if (this.text() !== issueDescription) {
      // Its user has typed on meanwhile.
      this.text.see(issueDescription);
      return true;
    }
    this.isEdit.set(false);
    this.settled.emit();
    return true;
  }

  /** For a change of what it showed, a finished order was taken up again. */
  private followOrder(): void {
    if (this.repair.isFinished()) void this.repair.recalculate();
  }

  private async change(changes: Pick<Concern, 'id' | 'issueDescription'>): Promise<Concern> {
    try {
      const seen = { ...changes, issueDescription: this.text.seen() };
      return await this.concerns.updateSchedule(changes, { seen }, this.repair.repair()!.id);
    } catch (failure) {
      // The finished order stays as it is.
      if (failure === DISCARDED) this.edit(this.concern().issueDescription);
      const error = toApiError(failure);
      if (isGone(error)) return this.renew(changes);
      if (error.stored) this.text.see((error.stored as Concern).issueDescription);
      throw failure;
    }
  }

  /** Somebody else has deleted it: what was typed here still has to be done, wherever it was raised. */
  private async renew({ id, issueDescription }: Pick<Concern, 'id' | 'issueDescription'>): Promise<Concern> {
    const { id: _gone, ...concern } = this.concern();
    const repairId = this.repair.repair()!.id;
    const created = await this.concerns.createSchedule({ ...concern, repairId, issueDescription });
    this.repair.concerns.all.update((concerns) => concerns?.map((other) => (other.id === id ? created : other)));
    return created;
  }

  /** Those that could not be deleted stay. */
  protected async deleteConcern(): Promise<void> {
    if (!this.repair.mayUpdate()) return;
    if (!this.isThere()) return this.settled.emit();
    await Promise.all(
      this.group().concerns.map(({ id }) =>
        this.task.run(async () => {
          await this.concerns.deleteSchedule(id, this.repair.repair()!.id).catch(unlessGone);
          if (this.isNew()) this.settled.emit();
          this.newLine.forgetConcern(id);
          await this.repair.concerns.forget(id);
          this.followOrder();
        }),
      ),
    );
  }

  protected async openInspection(inspectionId: number): Promise<void> {
    const inspection = await this.task.run(() => this.inspections.getInspection(this.shopId, inspectionId));
    if (!inspection) return;
    await this.router.navigate(['/main/vehicleScheme', this.concern().vehicleId, inspection.repairItemId]);
  }
}
