import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { RepairService, type RepairTemplateSuggestion } from '#core/clients/repair.service';
import { Delivery } from '#core/http/delivery';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairItem } from '#model/repair';
import { isQuote, isUnderWay } from '#model/repair-status';
import { StartsSelectedDirective } from '#shared/controls/starts-selected.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { RepairStore } from '#shared/repair/repair-store';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { tagsOf, toDescription } from './tags';

const MOST_TAGS = 5;

type TagChange = (tags: string[]) => string[];

/** What the repair is about, in a few words each. A repair template brings its lines along. */
@Component({
  selector: 'kvx-tags',
  imports: [IconButtonComponent, StartsSelectedDirective, TranslatePipe, TypeaheadDirective],
  templateUrl: './tags.component.html',
  styleUrl: './tags.component.scss',
})
export class TagsComponent {
  protected readonly store = inject(RepairStore);
  private readonly orders = inject(RepairService);
  private readonly delivery = inject(Delivery);
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);

  /** What is done to the tags as soon as those of the others are known. */
  private readonly coming = signal<readonly TagChange[]>([]);
  private readonly stored = computed(() => tagsOf(this.store.repair()?.description));
  protected readonly tags = computed(() => this.coming().reduce((tags, change) => change(tags), this.stored()));
  protected readonly isFull = computed(() => this.tags().length >= MOST_TAGS);
  /** The place of the tag that is written anew. */
  protected readonly edited = signal(-1);
  /** While one of them is written, the others keep their places, whatever a colleague does to them. */
  protected readonly shown = linkedSignal<{ tags: string[]; edited: number }, string[]>({
    source: () => ({ tags: this.tags(), edited: this.edited() }),
    computation: ({ tags, edited }, former) => (edited >= 0 && former?.source.edited === edited ? former.value : tags),
  });
  private templates: RepairTemplateSuggestion[] = [];

  protected readonly getAutocomplete = async (text: string): Promise<string[]> => {
    this.templates = await this.orders.getTagsInput(text);
    return this.templates.map(({ full }) => full);
  };
  protected readonly rateOf = (text: string) => this.templates.find(({ full }) => full === text)?.rate ?? 0;

  /** A semicolon ends a tag, and so does leaving the field. The name of a template may hold several. */
  protected async add(field: HTMLInputElement): Promise<boolean> {
    const typed = tagsOf(field.value).slice(0, MOST_TAGS - this.tags().length);
    field.value = '';
    return !!typed.length && this.save((tags) => [...tags, ...typed]);
  }

  protected async choose(field: HTMLInputElement, text: string): Promise<void> {
    const template = this.templates.find(({ full }) => full === text);
    const known = this.store.items();
    // Held up by the line, the name waits on the device; so do the lines, once they are sent.
    const isAdded = await Promise.race([this.add(field), this.delivery.whenHeldUp()]);
    if (isAdded && template) await this.addTemplate(template.rpid, known);
  }

  private async addTemplate(templateId: number, known: readonly RepairItem[]): Promise<void> {
    const repair = this.store.repair()!;
    if (!(await this.store.add(() => this.orders.addRepairTemplate(repair.id, templateId, known)))) return;
    // Work under way goes back to be approved, which is told by itself.
    if (isQuote(repair) || isUnderWay(repair)) return;
    const [title, text] = ['LBL.REPAIR.TEMPLATE_ADDED', 'LBL.REPAIR.ADJUST_PRICE_AND_QTY'].map((key) =>
      this.translate.translateRef(key),
    );
    this.messages.warning(title, text);
  }

  protected remove(place: number): void {
    this.exchange(place, this.shown()[place]);
  }

  protected replace(place: number, text: string): void {
    const former = this.shown()[place];
    this.edited.set(-1);
    if (text.trim() !== former) this.exchange(place, former, ...tagsOf(text));
  }

  private exchange(place: number, former: string, ...news: string[]): void {
    void this.save((tags) => {
      const now = tags[place] === former ? place : tags.indexOf(former);
      return now < 0 ? [...tags, ...news] : tags.toSpliced(now, 1, ...news);
    });
  }

  /** All tags are one text: those that a colleague has written meanwhile stay in it. */
  private save(change: TagChange): Promise<boolean> {
    this.coming.update((coming) => [...coming, change]);
    return this.store.changeWithNews(() => {
      this.coming.update((coming) => coming.filter((other) => other !== change));
      return { description: toDescription(change(this.stored())) };
    });
  }
}
