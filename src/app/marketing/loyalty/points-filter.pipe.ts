import { Pipe, type PipeTransform } from '@angular/core';
import { fold } from '#model/names';

/** A customer and all points together. */
export interface LoyaltyPointsRow {
  shopId: number;
  customerId: number;
  points: number;
  customerName: string;
  customerEmail: string | null;
  phone: string;
}

/** The customers that all three texts are found in. */
@Pipe({ name: 'loyaltyPointsFilter' })
export class LoyaltyPointsFilterPipe implements PipeTransform {
  transform(rows: LoyaltyPointsRow[], phone: string, email: string, name: string): LoyaltyPointsRow[] {
    const holds = (value: string | null, text: string) => fold(value).includes(fold(text));
    return rows.filter(
      (row) => holds(row.customerEmail, email) && holds(row.customerName, name) && holds(row.phone, phone),
    );
  }
}
