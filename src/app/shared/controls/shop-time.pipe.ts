import { Pipe, type PipeTransform } from '@angular/core';
import { injectDayText } from '#core/day-text';
import { injectShopTime } from '#core/shop-time';

/** The day and time of a moment by the shop's clock. */
@Pipe({ name: 'shopTime' })
export class ShopTimePipe implements PipeTransform {
  private readonly shop = injectShopTime();
  private readonly write = injectDayText();

  transform(time: number | null | undefined): string {
    return time ? this.write(this.shop.dateOf(time), 'moment') : '';
  }
}
