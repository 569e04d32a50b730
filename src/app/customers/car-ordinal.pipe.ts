import { Pipe, type PipeTransform } from '@angular/core';

const suffixes = ['th', 'st', 'nd', 'rd'];

/** Names a vehicle by its place: 1st Car, 2nd Car and so on. */
@Pipe({ name: 'carOrdinal' })
export class CarOrdinalPipe implements PipeTransform {
  transform(place: number, withNumber = true): string {
    const rest = place % 100;
    const suffix = suffixes[rest < 20 ? rest : rest % 10] ?? 'th';
    return `${withNumber ? place : ''}${suffix} Car`;
  }
}
