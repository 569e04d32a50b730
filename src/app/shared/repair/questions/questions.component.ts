import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairItem } from '#model/repair';
import { SegmentsComponent } from '../../controls/segments.component';
import { DialogFrameComponent } from '../../dialog/dialog-frame.component';
import { LabelEditComponent } from '../../label-edit/label-edit.component';
import type { Answer, Question } from './question';

/** All that is to be settled before a repair takes its next status. True once it is. */
@Component({
  selector: 'kvx-repair-questions',
  imports: [DialogFrameComponent, LabelEditComponent, SegmentsComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame [title]="isOnly() ? questions()[0].title : 'LBL.REPAIR.STILL_OPEN'" icon="check">
      @for (question of questions(); track question) {
        <section>
          @if (!isOnly()) {
            <h3><kvx-label-edit [ref]="question.title" /></h3>
          }
          <p>
            @for (ref of question.text; track ref) {
              <kvx-label-edit [ref]="ref" />&ngsp;
            }
          </p>
          <ul>
            @for (line of question.lines(); track line.id) {
              <li>
                <span>{{ line.workDescription }}</span>
                @if (question.answers.length > 1) {
                  <kvx-segments
                    [label]="line.workDescription"
                    [options]="optionsOf(question)"
                    [value]="chosen(question, line)"
                    (valueChange)="choose(question, line, $event!)"
                    (keydown.enter)="isAnswered() && confirm()"
                  />
                }
              </li>
            }
          </ul>
          @if (question.end) {
            <p><kvx-label-edit [ref]="question.end" /></p>
          }
        </section>
      }
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button
        type="button"
        dialogFooter
        data-aimed
        class="filled"
        [attr.cdkFocusInitial]="isAnswered() ? '' : null"
        [disabled]="!isAnswered()"
        (click)="confirm()"
      >
        {{ command() | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    section + section {
      margin-top: 16px;
      padding-top: 12px;
      border-top: 1px solid var(--line);
    }
    * + p,
    ul {
      margin-top: 8px;
    }
    ul:has(kvx-segments) {
      padding: 0;
    }
    li:has(kvx-segments) {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      margin-bottom: 8px;
    }
    kvx-segments {
      flex: none;
    }
  `,
})
export class QuestionsComponent {
  readonly questions = input.required<readonly Question[]>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
  protected readonly isOnly = computed(() => this.questions().length === 1);
  /** That of the last question that leaves no choice. */
  protected readonly command = computed(
    () => this.questions().findLast(({ answers }) => answers.length === 1)?.answers[0].label ?? 'LBL.DIALOGS.OK',
  );
  private readonly choices = signal<ReadonlyMap<Question, Readonly<Record<number, Answer>>>>(new Map());
  protected readonly isAnswered = computed(() =>
    this.questions().every((question) => question.lines().every((line) => this.chosen(question, line))),
  );

  protected optionsOf({ answers }: Question): { value: Answer | undefined; label: string }[] {
    return answers.map((value) => ({ value, label: value.label }));
  }

  protected chosen(question: Question, { id }: RepairItem): Answer | undefined {
    return question.answers.length === 1 ? question.answers[0] : this.choices().get(question)?.[id];
  }

  protected choose(question: Question, { id }: RepairItem, answer: Answer): void {
    this.choices.update((all) => new Map(all).set(question, { ...all.get(question), [id]: answer }));
  }

  protected confirm(): void {
    for (const question of this.questions()) {
      for (const line of question.lines()) void this.chosen(question, line)!.run(line);
    }
    this.dialog.close(true);
  }
}
