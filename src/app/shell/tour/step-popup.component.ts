import { afterNextRender, Component, computed, DestroyRef, ElementRef, inject, input, signal } from '@angular/core';
import { pageElements, unfolder } from '#core/tour/page-elements';
import { StepsService } from '#core/tour/steps.service';
import type { TourPlacement, TourStep } from '#core/tour/tours';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { beside } from './beside';

/** In milliseconds: the screen still grows when the element is first there. */
const SETTLING = 1000;

/** Stands beside the element that a step is about, as long as that is on the screen, and waits until it is done. */
@Component({
  selector: 'kvx-popup',
  imports: [IconButtonComponent, TranslatePipe],
  template: `
    <div class="head">
      <span>{{ 'LBL.TOUR.STEP' | translate }} {{ step().step }}</span>
      <button kvx-icon-button class="sm" icon="close" label="LBL.TOUR.CLOSE" (click)="steps.setCloseSteps()"></button>
    </div>
    <p>{{ text() }}</p>
    @if (step().button; as button) {
      <button type="button" (click)="act(button.action)">{{ button.text | translate }}</button>
    }
  `,
  styleUrl: './step-popup.component.scss',
  host: { popover: 'manual', role: 'status', hidden: '' },
})
export class StepPopupComponent {
  readonly step = input.required<TourStep>();
  protected readonly steps = inject(StepsService);
  private readonly translate = inject(TranslateService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private frame = 0;
  private showTime = Infinity;
  private settledTime = 0;
  private readonly isFolded = signal(false);

  protected readonly text = computed(() => {
    if (this.isFolded()) return this.translate.translateRef('LBL.TOUR.UNFOLD');
    const { content, names } = this.step();
    return this.translate.translateRef(content).replace('{}', names ? this.translate.translateRef(names) : '');
  });

  constructor() {
    const listener = (event: Event) => this.look(event);
    // Before the screen reacts, which may take the element away.
    const types = ['click', 'input', 'focusout'];
    for (const type of types) document.addEventListener(type, listener, true);
    afterNextRender(() => {
      this.showTime = performance.now() + this.step().delayTime;
      this.follow();
    });
    inject(DestroyRef).onDestroy(() => {
      cancelAnimationFrame(this.frame);
      for (const type of types) document.removeEventListener(type, listener, true);
    });
  }

  protected act(action: 'next' | 'finish'): void {
    if (action === 'next') this.steps.setStep(this.step());
    else this.steps.setCloseSteps();
  }

  private look({ type, target, isTrusted }: Event): void {
    // A field that is to be filled is done with when it is left, or a suggestion was taken: nobody has typed that.
    const actions = type === 'focusout' ? ['focus'] : isTrusted ? [type] : [type, 'focus'];
    const done = this.steps
      .upcoming()
      .find(
        ({ button, typeActionForTriggerAction, selectorForTriggerAction }) =>
          !button &&
          actions.includes(typeActionForTriggerAction) &&
          pageElements(selectorForTriggerAction).some((element) => element.contains(target as Node)),
      );
    if (done) this.steps.setStep(done);
  }

  /** The page scrolls, turns and grows. */
  private follow(): void {
    this.frame = requestAnimationFrame(() => this.follow());
    const now = performance.now();
    const target = now < this.showTime ? undefined : this.findTarget();
    if (!target) this.settledTime = 0;
    else this.settledTime ||= now + SETTLING;
    const seen = target && this.seenAt(target);
    const isInSight = !!seen && (target.contains(seen) || seen.contains(target) || this.element.contains(seen));
    const isShown = !this.element.hidden;
    if (!isInSight) {
      // To the middle: at the window's edge the screen's own bars lie over it. A dialog over it comes first.
      if (now < this.settledTime && !seen?.closest('.cdk-overlay-container'))
        target?.scrollIntoView({ block: 'center' });
      if (isShown) this.show(false);
      return;
    }
    if (!isShown) {
      this.show(true);
      this.steps.noteSeen();
    }
    this.place(target!);
  }

  /** Above dialogs, where the browser can. */
  private show(isShown: boolean): void {
    this.element.hidden = !isShown;
    if (isShown) this.element.showPopover?.();
    else this.element.hidePopover?.();
  }

  private findTarget(): HTMLElement | undefined {
    const { selectorOfEl } = this.step();
    const target = pageElements(selectorOfEl).at(-1);
    const button = target ? undefined : unfolder(selectorOfEl);
    this.isFolded.set(!!button);
    return target ?? button;
  }

  private seenAt(target: HTMLElement): Element | null {
    const { left, top, width, height } = target.getBoundingClientRect();
    return document.elementFromPoint(left + width / 2, top + height / 2);
  }

  private place(target: HTMLElement): void {
    // Less than the window while the on-screen keyboard is open.
    const page = visualViewport!;
    const { offsetWidth: width, offsetHeight: height, style, dataset } = this.element;
    const { left, top, bottom, width: targetWidth } = target.getBoundingClientRect();
    const { offsetLeft, offsetTop } = page;
    const besideAll = (top: number, bottom: number, placement: TourPlacement) => {
      const covered = { left: left - offsetLeft, top: top - offsetTop, width: targetWidth, height: bottom - top };
      return beside(covered, { width, height }, page, placement);
    };
    let place = besideAll(top, bottom, this.step().placement);
    // Nor over the suggestions to choose from.
    const list = document.getElementById(document.activeElement?.getAttribute('aria-controls') ?? '');
    if (list?.role === 'listbox' && !list.contains(target)) {
      const suggestions = list.getBoundingClientRect();
      const [x, y] = [place.left + offsetLeft, place.top + offsetTop];
      const isBesideIt = x >= suggestions.right || x + width <= suggestions.left;
      const isAboveOrBelow = y >= suggestions.bottom || y + height <= suggestions.top;
      if (!isBesideIt && !isAboveOrBelow) {
        const side = suggestions.top > top ? 'top' : 'bottom';
        place = besideAll(Math.min(top, suggestions.top), Math.max(bottom, suggestions.bottom), side);
      }
    }
    style.translate = `${Math.round(place.left + offsetLeft)}px ${Math.round(place.top + offsetTop)}px`;
    style.setProperty('--arrow', `${Math.round(place.arrow)}px`);
    dataset['side'] = place.side;
  }
}
