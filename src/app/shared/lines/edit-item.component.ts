import {
  afterNextRender,
  Component,
  type ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  output,
  viewChild,
} from '@angular/core';
import { disabled, type FieldTree, form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isLoyalty } from '#model/line-kinds';
import type { RepairItem } from '#model/repair';
import { SteadyTextDirective } from '../controls/steady-text.directive';
import { DialogService } from '../dialog/dialog.service';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { ConcernLinkComponent } from './concern-link.component';
import { LineFieldsComponent } from './line-fields.component';
import { type EditedLine, LineStore } from './line-store';
import type { LineForm } from './rules/line-form';
import { TypeButtonComponent } from './type-button.component';

/** A line of a repair in edit mode. Enter saves it, Escape leaves it as it was. */
@Component({
  selector: 'tr[kvx-edit-item]',
  imports: [
    ConcernLinkComponent,
    FormField,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LineFieldsComponent,
    SteadyTextDirective,
    TranslatePipe,
    TypeButtonComponent,
  ],
  templateUrl: './edit-item.component.html',
  host: { role: 'row', class: 'item-list-component-item is-edit', '[attr.data-id]': 'item().id' },
})
export class EditItemComponent implements OnInit {
  readonly item = input.required<RepairItem>();
  readonly edited = input.required<EditedLine>();
  /** One place up or down, as -1 or 1. */
  readonly moved = output<number>();
  /** By the user's own doing. */
  readonly closed = output();
  protected readonly lines = inject(LineStore);
  private readonly dialogs = inject(DialogService);
  private readonly injector = inject(Injector);
  private readonly description = viewChild.required<ElementRef<HTMLInputElement>>('description');
  protected fields!: FieldTree<LineForm>;

  constructor() {
    afterNextRender(() => this.edited().isBack || this.description().nativeElement.focus());
  }

  ngOnInit(): void {
    const isComputed = () => isLoyalty(this.item());
    this.fields = form(this.edited().form, (line) => disabled(line.workPrice, isComputed), { injector: this.injector });
  }

  protected save(event: Event): void {
    event.preventDefault();
    if (this.lines.changeRepairItem()) this.closed.emit();
  }

  protected async delete(): Promise<void> {
    const about = await this.lines.mayDelete(this.item());
    if (!about) return;
    void this.lines.deleteItem(this.item(), about);
    if (!this.lines.edited()) this.closed.emit();
  }

  protected cancel(): void {
    this.lines.cancelEditing();
    this.closed.emit();
  }

  protected async openNote(): Promise<void> {
    const { form, opened } = this.edited();
    const isSaved = await this.dialogs.open<unknown, boolean>(
      () => import('./dialogs/notes.component').then((module) => module.NotesComponent),
      { inputs: { form } },
    );
    if (isSaved && this.lines.changeRepairItem()) this.closed.emit();
    const { notes, isNotePrinted } = opened;
    if (isSaved === false) form.update((typed) => ({ ...typed, notes, isNotePrinted }));
  }
}
