/*
 * Prepares the lines of one group for display, cut down to the first while they are alike and the
 * user hasn't asked for more. isShowMore governs both the number of lines and the engine.
 */
import { Component, computed, input, signal } from '@angular/core';
import type { Params } from '@angular/router';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { LineGroup } from './group-lines';
import { SpecificationImageComponent } from './specification-image.component';

/** The lines of one name, folded into one as long as they say the same. */
@Component({
  selector: 'kvx-specification-group',
  imports: [LabelEditComponent, SpecificationImageComponent],
  templateUrl: './specification-group.component.html',
  styleUrl: './specification-group.component.scss',
})
export class SpecificationGroupComponent {
  readonly group = input.required<LineGroup>();
  readonly vehicle = input.required<Params>();
  readonly hideSubmodel = input(false);
  readonly hideEngine = input(false);

  protected readonly isShowMore = signal(false);
  protected readonly isFolded = computed(() => this.group().isHideLines && !this.isShowMore());
  protected readonly lines = computed(() => {
    const { lines, hideTitleNumber } = this.group();
    const shown = this.isFolded() ? lines.slice(0, 1) : lines;
    // The first line leaves out what the group above has said. Later lines repeat the name just
    // shown, so all but its last part is left out: 2 of 3.
    return shown.map((line, place) => ({
      ...line,
      said: place ? line.nameParts.length - 1 : hideTitleNumber,
      isRange: !!line.minValue || !!line.maxValue,
    }));
  });
  /**
   * A folded line may stand for several engines, so none is named until it is unfolded.
   */
  protected readonly isEngineShown = computed(
    () => (!this.group().isHideLines && !this.hideEngine()) || this.isShowMore(),
  );
}
