import { Component, computed, inject, input, signal } from '@angular/core';
import type { DtcCode } from '#model/diagnostic';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { CleanedComponent } from './cleaned.component';

type Tab = 'DESCRIPTION' | 'SYMBOLS' | 'CAUSES' | 'POSSIBLE_FIXES';
const tabs = (['DESCRIPTION', 'SYMBOLS', 'CAUSES', 'POSSIBLE_FIXES'] as const).map((value) => ({
  value,
  label: `LBL.DIAGNOSTIC_CONNECT.${value}`,
}));

/** A trouble code, which unfolds what is known of it. */
@Component({
  selector: 'kvx-code',
  imports: [CleanedComponent, IconButtonComponent, IconComponent, LabelEditComponent, SegmentsComponent],
  templateUrl: './code.component.html',
  styleUrl: './code.component.scss',
})
export class CodeComponent {
  readonly code = input.required<DtcCode>();
  readonly vehicleId = input.required<number>();
  readonly repairId = input.required<number>();
  private readonly documents = inject(DocumentSearch);
  protected readonly isOpen = signal(false);
  protected readonly tabs = tabs;
  protected readonly tab = signal<Tab>('DESCRIPTION');

  /** First what holds for this car. */
  protected readonly texts = computed(() => {
    const code = this.code();
    const lines = (list: string[] | null | undefined) => (list ?? []).map((text) => `- ${text}`);
    const all: Record<Tab, [own: string[], general: string[]]> = {
      DESCRIPTION: [[code.specDescription].filter(Boolean), [code.description]],
      SYMBOLS: [lines(code.specSymptom), lines(code.symptom)],
      CAUSES: [lines(code.specCause), lines(code.cause)],
      POSSIBLE_FIXES: [lines(code.specRepair), lines(code.repair)],
    };
    const [own, general] = all[this.tab()];
    return { own, general };
  });

  protected openDocuments(): void {
    const about = { vehicleId: this.vehicleId(), repairId: this.repairId() };
    void this.documents.open('TROUBLE_CODES', { keyword: this.code().code, ...about });
  }
}
