import { inject, Pipe, type PipeTransform } from '@angular/core';
import { formatDistance } from './distance';
import { LocalStorageService } from './storage/local-storage.service';

@Pipe({ name: 'distance' })
export class DistancePipe implements PipeTransform {
  private readonly storage = inject(LocalStorageService);

  transform(value: unknown, toMiles = false): string {
    return formatDistance(value, this.storage.getDistanceUnit(), toMiles);
  }
}
