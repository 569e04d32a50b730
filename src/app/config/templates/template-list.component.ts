import { Component, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { PermissionService } from '#core/permission/permission.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { AppSection, PermissionAction } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { RowToolsComponent } from '../row-tools.component';

export interface TemplateRow {
  id: number;
  name: string;
  figures: string[];
  /** What the question before its removal tells. */
  facts: { label: string; value: string }[];
}

/** The shop's templates of one kind. */
@Component({
  selector: 'kvx-template-list',
  imports: [
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RowToolsComponent,
    TranslatePipe,
  ],
  templateUrl: './template-list.component.html',
  styleUrl: './template-list.component.scss',
})
export class TemplateListComponent {
  /** Undefined until they were read. */
  readonly rows = input.required<TemplateRow[] | undefined>();
  readonly failed = input(false);
  /** Label keys, the name's first, and what stands behind them. */
  readonly heads = input.required<[label: string, unit?: string][]>();
  readonly addLabel = input.required<string>();
  readonly removeTitle = input.required<string>();
  /** Where they are edited. */
  readonly editor = input.required<string>();
  /** Tells whether it succeeded. */
  readonly remove = input.required<(id: number) => Promise<boolean>>();
  readonly again = output();
  private readonly permissions = inject(PermissionService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);

  protected add(): void {
    if (this.permissions.canCreate(AppSection.CONFIGURATIONS)) void this.router.navigate([this.editor(), 'new']);
  }

  protected addressOf({ id }: TemplateRow): string | undefined {
    const mayEdit = this.permissions.has(AppSection.CONFIGURATIONS, PermissionAction.UPDATE);
    return mayEdit ? `${this.editor()}/${id}` : undefined;
  }

  /** Tells whoever lacks the right. */
  protected edit(): void {
    this.permissions.canUpdate(AppSection.CONFIGURATIONS);
  }

  protected async confirmRemoval({ id, facts }: TemplateRow): Promise<void> {
    if (!this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    const isRemoved = await this.dialogs.open(
      () => import('#shared/message/remove-dialog.component').then((module) => module.RemoveDialogComponent),
      { inputs: { title: this.removeTitle(), facts, remove: () => this.remove()(id) } },
    );
    if (isRemoved) this.again.emit();
  }
}
