import { Component, inject, input, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { AutopartService } from '#core/clients/autopart.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ExtendedRecord, PartSpec } from '#model/part';
import { FieldComponent } from '#shared/controls/field.component';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { DeleteUnknownDirective } from '#shared/parts/delete-unknown.directive';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { injectPartSuggestions } from './part-suggestions';

/** A part of the catalogue, with its maker as people write it. */
export type ChosenPart = ExtendedRecord<PartSpec> & { manufacturer: string };

/** Which part it is: its number and its maker. A button beside the number may say which ones are offered. */
@Component({
  selector: 'kvx-part-name',
  imports: [DeleteUnknownDirective, FieldComponent, FormField, SteadyTextDirective, TranslatePipe, TypeaheadDirective],
  template: `
    <kvx-field class="number" label="LBL.AUTOPART.PART_NUMBER">
      <div class="joined">
        <input
          #number
          id="partNumber"
          delete-unknown
          autocomplete="off"
          [placeholder]="'LBL.AUTOPART.TYPE_AND_SELECT' | translate"
          [formField]="fields().partNumber"
          [typeahead]="suggestions.suggest"
          [typeaheadMinLength]="numberLength()"
          [typeaheadLimit]="limit()"
          (typeaheadSelect)="choose($event, number, maker)"
          (change)="unpack(number.value.trim())"
          (blur)="left.emit()"
        />
        <ng-content />
      </div>
    </kvx-field>
    <kvx-field [label]="makerLabel()">
      <input
        #maker
        delete-unknown
        autocomplete="off"
        [placeholder]="'LBL.AUTOPART.TYPE_AND_SELECT' | translate"
        [formField]="fields().manufacturer"
        [typeahead]="getManufacturers"
        [typeaheadMinLength]="makerLength()"
        [typeaheadLimit]="limit()"
        (blur)="left.emit()"
      />
    </kvx-field>
  `,
  styleUrl: './part-name.component.scss',
})
export class PartNameComponent {
  readonly fields = input.required<Record<'partNumber' | 'manufacturer', FieldTree<string>>>();
  readonly makerLabel = input('LBL.AUTOPART.MANUFACTURER');
  /** Only parts that the shop's own suppliers sell. */
  readonly activeSuppliers = input<boolean>();
  /** Letters that it takes until something is offered. */
  readonly numberLength = input(3);
  readonly makerLength = input(1);
  readonly limit = input(5);
  readonly chosen = output<ChosenPart>();
  readonly left = output();

  protected readonly suggestions = injectPartSuggestions(this.activeSuppliers);
  protected readonly getManufacturers = inject(AutopartService).getManufacturers;

  /** Whoever has typed on since wants that. */
  protected async unpack(code: string): Promise<void> {
    const part = await this.suggestions.inBox(code).catch(() => undefined);
    if (part && this.fields().partNumber().value().trim() === code) {
      this.chosen.emit({ ...part, manufacturer: part.extra.manufacturerNameFull || part.data.manufacturer });
    }
  }

  /** The field still shows the whole suggestion, and Tab leads on to the maker before that one is drawn. */
  protected choose(name: string, number: HTMLInputElement, maker: HTMLInputElement): void {
    const part = this.suggestions.partOf(name);
    const { partNumber, manufacturer } = part.data;
    maker.value = part.extra.manufacturerNameFull || manufacturer;
    this.chosen.emit({ ...part, manufacturer: maker.value });
    number.value = partNumber;
  }
}
