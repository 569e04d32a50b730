import { TestBed } from '@angular/core/testing';
import type { Warranty } from '#model/part';
import { PopoverListComponent } from './popover-list.component';

const byManufacturer = (warrantyCode: string): Warranty => ({
  warrantyCode,
  warrantyText: null,
  manufacturerId: 'brax',
});
const bySupplier = (warrantyCode: string): Warranty => ({ warrantyCode, warrantyText: null, supplierId: 'NAPA' });

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem('language', 'EN');
  localStorage.setItem('languageEN', '{"LBL":{}}');
});

it.each([
  [
    [byManufacturer('Lifetime'), byManufacturer('1 year')],
    ['Manufacturer Warranty', 'Lifetime', '1 year'],
  ],
  [
    [byManufacturer('Lifetime'), bySupplier('NAPA:2 years')],
    ['Manufacturer Warranty', 'Lifetime', 'Supplier Warranty', '2 years'],
  ],
  [
    [bySupplier('NAPA:2 years'), byManufacturer('Lifetime'), bySupplier('NAPA:1 year')],
    ['Supplier Warranty', '2 years', 'Lifetime', '1 year'],
  ],
])('says who gives which warranty', async (warrantyList, expected) => {
  const fixture = TestBed.createComponent(PopoverListComponent);
  fixture.componentRef.setInput('title', 'Warranties');
  fixture.componentRef.setInput('warrantyList', warrantyList);
  await fixture.whenStable();
  const rows = (fixture.nativeElement as HTMLElement).querySelectorAll('li');
  expect(Array.from(rows, (row) => row.textContent!.trim())).toEqual(expected);
});
