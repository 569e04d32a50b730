import { inject, Injectable, signal } from '@angular/core';
import type { Dictionary } from '#model/reference';
import type { Worker } from '#model/worker';
import { Subject, type Subscription } from 'rxjs';
import { HttpService } from '../http/http.service';
import { LocalStorageService } from '../storage/local-storage.service';
import { lookUp } from './dictionary';

/** Label keys in the user's language, else in English, else the key itself. */
@Injectable({ providedIn: 'root' })
export class TranslateService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);
  private readonly changes = new Subject<string>();
  private readonly revision = signal(0);
  private language: string | null = null;
  private current: Dictionary | null = null;
  private readonly requests = new Map<string, Promise<Dictionary>>();
  /** Of somebody who is shown a page on a device that speaks another one. */
  private visitorLanguage: string | null = null;

  translationEN: Dictionary | null = null;

  get currentTranslations(): Dictionary | null {
    return this.current;
  }

  /** Makes the dictionary current and tells every text on screen. */
  set currentTranslations(dictionary: Dictionary | null) {
    this.current = dictionary;
    // Asking for another dictionary, to keep it or to measure the line, changes no language.
    this.language = this.wanted ?? this.language;
    document.documentElement.lang = (this.language ?? 'EN').toLowerCase();
    this.revision.update((count) => count + 1);
    this.changes.next(this.language ?? 'EN');
  }

  private get wanted(): string | null {
    return this.visitorLanguage ?? this.storage.getLanguage();
  }

  subscribe(callback: (language: string) => void): Subscription {
    return this.changes.subscribe(callback);
  }

  getTranslation(language: string): Promise<Dictionary> {
    this.language = language;
    const request =
      this.requests.get(language) ??
      this.http
        .get<Dictionary>(`/reference/byLanguage/${encodeURIComponent(language)}`, {
          params: { app: 'SA', auth: false },
        })
        .finally(() => this.requests.delete(language));
    this.requests.set(language, request);
    return request;
  }

  /** Reading a text in a template ties the template to the language. */
  translateRef(key: string): string {
    this.revision();
    const { wanted } = this;
    if (!this.current || this.language !== wanted) {
      this.current = wanted ? this.storage.getReference(wanted) : null;
      this.language = wanted ?? this.language;
    }
    this.translationEN ??= this.storage.getReference('EN') ?? (this.language === 'EN' ? this.current : null);
    const text = lookUp(this.current, key) ?? lookUp(this.translationEN, key);
    if (text !== undefined) return text as string;
    return this.current && this.translationEN ? key : '';
  }

  /** Messages are told even while there is no dictionary. */
  translateMessage(text: string): string {
    return this.translateRef(text) || text;
  }

  /** Shows the stored dictionary at once; only a language that was never used here has to come first. */
  async changeLanguage(language: string): Promise<void> {
    if (language === this.storage.getLanguage()) return;
    this.storage.setLanguage(language);
    await this.fetchOnce(language);
    // Another one may have been chosen meanwhile.
    if (language === this.storage.getLanguage()) this.currentTranslations = this.storage.getReference(language);
  }

  /** As long as a page of theirs is open; the device keeps its own language. */
  async speakTo(visitorLanguage: string | null): Promise<void> {
    this.visitorLanguage = visitorLanguage;
    if (visitorLanguage) await this.fetchOnce(visitorLanguage);
    // The page may be gone meanwhile.
    const { wanted } = this;
    if (wanted && visitorLanguage === this.visitorLanguage) {
      this.currentTranslations = this.storage.getReference(wanted);
    }
  }

  private async fetchOnce(language: string): Promise<void> {
    if (this.storage.getReference(language)) return;
    this.storage.setReference(language, await this.getTranslation(language));
  }

  async refreshLanguageToLang(worker: Worker): Promise<number> {
    const language = worker.language || 'EN';
    const dictionary = await this.getTranslation(language);
    this.storage.setLanguage(language);
    this.storage.setReference(language, dictionary);
    this.currentTranslations = dictionary;
    return worker.id;
  }
}
