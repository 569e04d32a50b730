import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';

const suffixes = ['th', 'st', 'nd', 'rd'];

/** Names a vehicle by its place: 1st Car, 2nd Car and so on. */
@Pipe({ name: 'carOrdinal' })
export class CarOrdinalPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform(place: number, withNumber = true): string {
    const car = this.translate.translateMessage('Car');
    // Other languages have no such endings.
    if (car !== 'Car') return withNumber ? `${car} ${place}` : car;
    const rest = place % 100;
    const suffix = suffixes[rest < 20 ? rest : rest % 10] ?? 'th';
    return `${withNumber ? place : ''}${suffix} Car`;
  }
}
