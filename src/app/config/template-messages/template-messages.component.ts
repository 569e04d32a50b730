import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { ChatService } from '#core/clients/chat.service';
import { PermissionService } from '#core/permission/permission.service';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ChatMessage, MessageMediaType } from '#model/chat';
import { AppSection } from '#model/worker';
import { channelOf } from '#shared/chat/channels';
import { PlaceholderListComponent } from '#shared/chat/placeholder-list.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectEditedList } from '../edited-list';
import { RowStartDirective } from '../row-start.directive';
import { RowToolsComponent } from '../row-tools.component';

interface TemplateForm {
  mediaType: MessageMediaType;
  subject: string;
  message: string;
}

const templateTypes: { code: MessageMediaType; label: string }[] = [
  { code: 'KVX_MSG', label: 'LBL.COMMC_CONF.MSG' },
  { code: 'EMAIL', label: 'LBL.COMMC_CONF.EMAIL' },
  { code: 'SMS', label: 'LBL.COMMC_CONF.SMS' },
  { code: 'PUSH_NTF', label: 'LBL.COMMC_CONF.PUSH' },
];
const order: (MessageMediaType | null)[] = ['KVX_MSG', 'EMAIL', 'PUSH_NTF', 'SMS'];

export function sortTemplates(templates: readonly ChatMessage[]): ChatMessage[] {
  const compare = (one: string, other: string) => Number(one > other) - Number(one < other);
  return [...templates].sort(
    (one, other) =>
      order.indexOf(one.mediaType) - order.indexOf(other.mediaType) || compare(one.subject ?? '', other.subject ?? ''),
  );
}

/** Ready-made texts for customers, one list for all ways to them. */
@Component({
  selector: 'kvx-template-messages',
  imports: [
    EmptyComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    PlaceholderListComponent,
    RowStartDirective,
    RowToolsComponent,
    TranslatePipe,
  ],
  templateUrl: './template-messages.component.html',
  styleUrls: ['../rows.scss', './template-messages.component.scss'],
})
export class TemplateMessagesComponent {
  private readonly chatService = inject(ChatService);
  private readonly permissions = inject(PermissionService);
  private readonly dialogs = inject(DialogService);
  private readonly storage = inject(LocalStorageService);
  private readonly text = viewChild<ElementRef<HTMLTextAreaElement>>('text');

  protected readonly templateTypes = templateTypes;
  private readonly phrases = this.chatService.getPhrases();

  protected readonly edit = injectEditedList<ChatMessage, TemplateForm>(
    'message-template',
    (template) => ({
      mediaType: template?.mediaType ?? 'EMAIL',
      subject: template?.subject ?? '',
      message: template?.message ?? '',
    }),
    () => this.chatService.getMessagesTemplates(),
  );
  protected readonly templateForm = form(this.edit.value, (path) => {
    required(path.subject);
    required(path.message);
  });
  protected readonly templates = computed(() => sortTemplates(this.edit.rows()));

  protected readonly isSms = computed(() => this.edit.value().mediaType === 'SMS');
  protected readonly isSmsBig = computed(
    () => this.isSms() && this.edit.value().message.length > AppConstants.SMS_SIZE,
  );
  /** Their data may be longer than they are. */
  protected readonly hasTemplatesInMessage = computed(() => this.isExistTemplatesInMessage(this.edit.value().message));

  protected isExistTemplatesInMessage(text: string): boolean {
    return this.phrases.some(({ value }) => text.includes(value));
  }

  protected getLabelByType(code: MessageMediaType | null): string {
    return templateTypes.find((type) => type.code === code)?.label ?? '';
  }

  protected iconOf(code: MessageMediaType | null) {
    return channelOf(code)?.icon ?? 'mail';
  }

  protected titleOf(code: MessageMediaType): string {
    return code === 'EMAIL' ? 'LBL.COMMC_CONF.SUBJECT' : 'LBL.COMMC_CONF.TITLE';
  }

  /** At the caret, which stays before it. A selection is kept and follows. */
  protected addPhrase(value: string): void {
    const field = this.text()!.nativeElement;
    const { selectionStart: place, scrollTop } = field;
    field.value = field.value.slice(0, place) + value + field.value.slice(place);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.setSelectionRange(place, place);
    field.focus({ preventScroll: true });
    field.scrollTop = scrollTop;
  }

  protected async save(): Promise<void> {
    await this.edit.save(this.templateForm().valid(), (form, former, typed) => {
      const timeSend = Date.now();
      if (former?.id) return this.chatService.updateMessageTemplate({ id: former.id, ...typed, timeSend });
      return this.chatService.saveMessageTemplate({
        id: null,
        shopId: this.storage.getShopId(),
        repairId: null,
        ...form,
        image: null,
        direction: 'TO_OWNER' as const,
        timeSend,
        timeRead: null,
        timeDone: null,
      });
    });
  }

  protected remove(template: ChatMessage | null): void {
    if (!this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    if (!template) return this.edit.finishEdit();
    void this.dialogs.open(
      () => import('#shared/message/remove-dialog.component').then((m) => m.RemoveDialogComponent),
      {
        inputs: {
          title: 'LBL.REMOVE_MESSAGE_TEMPLATE_DIALOG.TITLE',
          facts: [
            { label: 'LBL.REMOVE_MESSAGE_TEMPLATE_DIALOG.TYPE', value: this.getLabelByType(template.mediaType) },
            { label: 'LBL.REMOVE_MESSAGE_TEMPLATE_DIALOG.SUBJECT', value: template.subject ?? '' },
          ],
          remove: () => this.edit.remove(template, () => this.chatService.deleteMessageTemplate(template.id!)),
        },
      },
    );
  }
}
