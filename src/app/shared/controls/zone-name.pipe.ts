import { Pipe, type PipeTransform } from '@angular/core';
import type { TimeZoneEntry } from '#model/shop';

/** To make a format takes longer than to write a hundred names with it. */
const names = new Map<string, string>();

function nameOf(timeZone: string, language: string): string {
  const parts = new Intl.DateTimeFormat(language, { timeZone, timeZoneName: 'long' }).formatToParts();
  return parts.find(({ type }) => type === 'timeZoneName')!.value;
}

/** The server names the time in English. Not pure: the name follows a change of language. */
@Pipe({ name: 'zoneName', pure: false })
export class ZoneNamePipe implements PipeTransform {
  transform({ zoneId, zoneName }: TimeZoneEntry): string {
    const { lang } = document.documentElement;
    if (!lang || lang === 'en') return zoneName;
    const key = `${lang} ${zoneId}`;
    const name = names.get(key) ?? zoneName.replace(/\(.*\)/, () => `(${nameOf(zoneId, lang)})`);
    names.set(key, name);
    return name;
  }
}
