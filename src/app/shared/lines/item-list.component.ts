import { moveItemInArray } from '@angular/cdk/drag-drop';
import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  signal,
  untracked,
  ViewEncapsulation,
} from '@angular/core';
import { type LeftChange, LeftChanges } from '#core/storage/left-changes';
import type { RepairItem } from '#model/repair';
import { injectUnsaved } from '../leaving/unsaved';
import { IconButtonComponent } from '../icon/icon-button.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { RepairStore } from '#shared/repair/repair-store';
import { ConcernDropDirective } from './concern-drop.directive';
import { EditItemComponent } from './edit-item.component';
import { ItemComponent } from './item.component';
import { LineDragDirective } from './line-drag.directive';
import { LineStore } from './line-store';
import { NewItemComponent } from './new-item.component';
import { NewLineStore } from './new-line-store';
import { insideGroups } from '#model/line-kinds';
import { formOf } from './rules/line-form';
import { injectTypedLine } from './typed-line';
import { SentItemComponent } from './sent-item.component';

/** More than a screen holds. */
const SCREENFUL = 25;
/** A slow tablet draws so many without holding up a tap. */
const PIECE = 10;

/** Without "More". */
const alwaysShown = ['id', 'workDescription', 'workPrice', 'workHours', 'qty'];

/** The lines of a repair. */
@Component({
  selector: 'kvx-item-list',
  imports: [
    ConcernDropDirective,
    EditItemComponent,
    IconButtonComponent,
    ItemComponent,
    LabelEditComponent,
    LineDragDirective,
    NewItemComponent,
    SentItemComponent,
  ],
  templateUrl: './item-list.component.html',
  styleUrl: './lines.scss',
  // The rows are components of their own, but one table.
  encapsulation: ViewEncapsulation.None,
})
export class ItemListComponent {
  protected readonly repair = inject(RepairStore);
  protected readonly lines = inject(LineStore);
  protected readonly newLine = inject(NewLineStore);
  protected readonly injector = inject(Injector);
  protected readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly limit = signal(SCREENFUL);
  /** A long list shows what fits on the screen first, and then the rest piece by piece. */
  protected readonly items = computed(() => this.repair.items().slice(0, this.limit()));
  protected readonly isInside = computed(() => insideGroups(this.repair.items()));
  protected readonly isDraggable = computed(() => !this.lines.edited() && this.repair.isEditable());

  constructor() {
    afterNextRender(() => this.drawMore());
    const left = inject(LeftChanges);
    effect(() => {
      const items = this.repair.items();
      // After a refusal the page has yet to learn why.
      const isOpen = !this.repair.isOutdated() && !this.repair.isFinished();
      if (!isOpen || this.lines.edited() || !this.repair.isEditable()) return;
      untracked(() => this.bringBack(left.take(this.repair.repair()!.id, items)));
    });
    injectUnsaved('line', {
      isChanged: () => this.lines.isUnsaved(),
      save: () => this.saveEdited(),
      isAsked: () => this.lines.isGivenOn(),
      answered: () => this.lines.answered(),
      isStuck: () => this.lines.hasChanges(),
      draft: () => this.lines.draft(),
      resume: (edited) => edited && this.lines.resume(edited),
    }).resume();
    injectUnsaved('new line', {
      isChanged: () => this.newLine.isUnsaved(),
      save: () => this.saveNew(),
      settle: injectTypedLine(),
      isStuck: () => this.newLine.isTyped(),
      draft: () => this.newLine.draft(),
      resume: (draft) => this.newLine.resume(draft),
    }).resume();
  }

  /** What was typed while somebody else has finished the order. */
  private bringBack(left?: LeftChange): void {
    const item = this.repair.items().find(({ id }) => id === left?.id);
    if (!left || !item) return;
    this.lines.resume({ item, form: formOf({ ...item, ...left }) });
    const isMoreShown = signal(Object.keys(left).some((name) => !alwaysShown.includes(name)));
    this.lines.edited.update((edited) => edited && { ...edited, isBack: true, isMoreShown });
  }

  private drawMore(): void {
    requestAnimationFrame(() =>
      setTimeout(() => {
        const isWhole = this.limit() >= this.repair.items().length;
        this.limit.update((limit) => (isWhole ? Infinity : limit + PIECE));
        if (!isWhole) this.drawMore();
      }),
    );
  }

  /** False when it stays in edit mode, or is refused. */
  protected async saveEdited(): Promise<boolean> {
    return this.lines.changeRepairItem() && this.repair.saveChanges();
  }

  private async saveNew(): Promise<boolean> {
    await this.newLine.sendAll();
    await this.repair.saveChanges();
    return !this.newLine.isUnsaved();
  }

  /** Lines that came meanwhile stay at the end. */
  protected order(ids: number[]): void {
    const place = ({ id }: RepairItem) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
    void this.lines.rearrange(this.repair.items().toSorted((one, other) => place(one) - place(other)));
  }

  /** Alt and an arrow move the line that has the focus, which stays where it was. */
  protected moveByKey(event: Event, item: RepairItem, step: number): void {
    if (this.isDraggable() && this.moveBy(item, step)) event.preventDefault();
  }

  /** False at either end of the list. */
  protected moveBy({ id }: RepairItem, step: number): boolean {
    const place = this.repair.items().findIndex((item) => item.id === id);
    const target = place + step;
    if (!this.repair.items()[target]) return false;
    const field = document.activeElement as HTMLElement;
    this.move(place, target);
    // Moving an element takes the focus off it.
    setTimeout(() => field.focus());
    return true;
  }

  /** Whoever works by keyboard goes on at the line that was edited, or at the one that follows a deleted one. */
  protected focus({ id }: RepairItem): void {
    const row = () => this.element.querySelector(`[data-id="${id}"]`);
    const [next, former] = [row()?.nextElementSibling, row()?.previousElementSibling];
    const button = () => (row() ?? next ?? former)?.querySelector<HTMLElement>('.buttons button');
    afterNextRender(() => button()?.focus(), { injector: this.injector });
  }

  private move(from: number, to: number): void {
    if (from === to) return;
    const items = [...this.repair.items()];
    moveItemInArray(items, from, to);
    void this.lines.rearrange(items);
  }
}
