import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from './translate.service';

/** Not pure: the text follows a change of language while the key stays. */
@Pipe({ name: 'translate', pure: false })
export class TranslatePipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  transform(key: string): string {
    const text: unknown = this.translate.translateRef(key);
    // A name that somebody has typed, such as NAPA, may also be that of a group.
    return typeof text === 'string' ? text : key;
  }
}
