import type { WriteOptions } from '../http/request-id';
import { inject, Injectable } from '@angular/core';
import type { ChatMessage, MessagePlaceholder, OwnerPublicToken } from '#model/chat';
import type { Owner } from '#model/owner';
import { AppSection } from '#model/worker';
import { formatDistance } from '../distance';
import { type Changes, HttpService } from '../http/http.service';
import { PermissionService } from '../permission/permission.service';
import { AppConstants } from '../settings/app-constants';
import { LocalStorageService } from '../storage/local-storage.service';
import { lookUp } from '../translate/dictionary';
import { ReferenceService } from '../translate/reference.service';
import { TranslateService } from '../translate/translate.service';
import { fillPlaceholders, messagePlaceholders, replaceAll, type ReplacementData } from './placeholders';
import { ShopService } from './shop.service';

type NewChatMessage = Partial<ChatMessage>;

/** Messages between shop and owner, and the templates they are written from. */
@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly http = inject(HttpService);
  private readonly storage = inject(LocalStorageService);
  private readonly permissions = inject(PermissionService);
  private readonly translate = inject(TranslateService);
  private readonly shopService = inject(ShopService);
  private readonly references = inject(ReferenceService);
  private readonly text = (key: string) => this.translate.translateRef(key);

  createChat(message: NewChatMessage, write: WriteOptions = {}): Promise<ChatMessage> {
    return this.http.post('/chat', message, write);
  }

  /** `files` are those that have to arrive before. */
  updateChat(message: Changes<ChatMessage>, write: WriteOptions, files: readonly string[] = []): Promise<ChatMessage> {
    return this.http.put('/chat', message, { ...write, after: files });
  }

  /** Told to the owner at once; the payload is the repair. */
  async sendMessage(message: NewChatMessage, payloadId: number | string): Promise<ChatMessage | undefined> {
    if (!this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return undefined;
    return this.http.post('/chat', message, { params: { payloadid: payloadId } });
  }

  /** To the owner, whose former links have ended. */
  sendNewLink(repairId: number): Promise<unknown> {
    return this.http.post(`/repair/${repairId}/newLink`);
  }

  markReadMessage(repairId: number, time: number, ids: number[]): Promise<unknown> {
    return this.http.post(`/chat/repair/${repairId}/markread`, undefined, { params: { time, ids: ids.join(',') } });
  }

  // Templates: messages without a repair

  getMessagesTemplates(): Promise<ChatMessage[]> {
    return this.http.get('/chat/all');
  }

  saveMessageTemplate(template: NewChatMessage, write: WriteOptions): Promise<ChatMessage> {
    return this.createChat(template, write);
  }

  updateMessageTemplate(
    template: Changes<ChatMessage>,
    write: WriteOptions,
    files?: readonly string[],
  ): Promise<ChatMessage> {
    return this.updateChat(template, write, files);
  }

  deleteMessageTemplate(id: number): Promise<unknown> {
    return this.http.delete(`/chat/${id}`);
  }

  // The public page of a repair

  getPubTokenForOwner(repairId: number): Promise<OwnerPublicToken> {
    return this.http.get(`/auth/owner/${repairId}/login`);
  }

  getPublicLink(repairId: number, token: string): string {
    return `${AppConstants.PUBLIC_SITE_URL}/#/publicPage/${repairId}/${token}`;
  }

  getShortLink(url: string): Promise<string> {
    return this.shopService.getShortUrlFromExternalService(url);
  }

  // Texts

  /** What this customer reads as a repair's status. */
  async getStatuses({ language }: Pick<Owner, 'language'>): Promise<Record<string, string>> {
    const wanted = language?.toUpperCase();
    const entries = wanted ? await this.references.getReferencesByType('REPAIR.STATUS', wanted) : [];
    return Object.fromEntries(entries.map(({ code, label }) => [code, label]));
  }

  private readonly english = (key: string) => String(lookUp(this.translate.translationEN, key) ?? key);

  /** The template may be that of a colleague who works in English. */
  replacementTemplatePhrase(text: string | null | undefined, data: ReplacementData): string {
    const distanceUnit = this.storage.getDistanceUnit();
    const filled = fillPlaceholders(text, data, { translate: this.text, distanceUnit });
    return fillPlaceholders(filled, data, { translate: this.english, distanceUnit });
  }

  /** Whether it still speaks of something that isn't known. */
  hasPlaceholders(text: string): boolean {
    const known = [this.text, this.english].flatMap((translate) => messagePlaceholders(translate));
    return known.some(({ value }) => text.includes(value));
  }

  getPhrases(): MessagePlaceholder[] {
    return messagePlaceholders(this.text);
  }

  replaceAll(text: string, search: string, value: string): string {
    return replaceAll(text, search, value);
  }

  filterDistance(value: unknown): string {
    return formatDistance(value, this.storage.getDistanceUnit());
  }
}
