export interface Country {
  id: number;
  /** Two letters, such as 'US'. */
  code: string;
  /** A label key. */
  name: string;
  /** As its people write it. Not in the phone formats. */
  nameNative?: string;
  /** International calling code, digits only. */
  phoneCode: string;
  /** Layout of a national number: each '#' stands for a digit. May be empty; the phone formats always have it. */
  phoneMask?: string;
  /** Of landlines, where they are a digit shorter and written in another way. */
  landlineMask?: string;
  /** Digits of a national number. */
  phoneLength?: number | string;
}

/** In which its people write numbers. Some languages are unknown to computers: there Spanish marks are nearest. */
export function numberLocales(country: string | null | undefined): string[] {
  if (!country || !/^[A-Z]{2}$/.test(country)) return ['en-US'];
  return [`${new Intl.Locale(`und-${country}`).maximize().language}-${country}`, `es-${country}`];
}
