import { Component, computed, effect, ElementRef, inject, input } from '@angular/core';
import { Title } from '@angular/platform-browser';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { BackButtonComponent } from './back-button.component';
import type { HelpItem } from './help-item';
import { LogoWwwComponent } from './logo-www.component';
import { MenuButtonComponent } from './menu-button.component';
import { ScreenFooterComponent } from './screen-footer.component';

/**
 * The frame of a screen: a header with the title in the middle, the content, and a footer with the
 * screen's commands. `titleButton` stands beside the title, `screenTabs` in its place, `headerLeft` and
 * `headerRight` at the sides, `screenFooter` in the middle of the footer. What the screen can't say as a
 * text goes into `screenTitle` and `screenSubtitle`.
 */
@Component({
  selector: 'kvx-screen',
  imports: [BackButtonComponent, LogoWwwComponent, MenuButtonComponent, ScreenFooterComponent, TranslatePipe],
  templateUrl: './screen.component.html',
  styleUrls: ['./bar.scss', './screen.component.scss'],
  // Else the browser would show the key wherever the mouse rests.
  host: { '[attr.title]': 'null' },
})
export class ScreenComponent {
  /** A label key or a plain text. The browser's tab has it too. */
  readonly title = input('');
  /** Whose page it is: a text, or several such as car and customer, of which some may be missing. */
  readonly subtitle = input<string | null | undefined | readonly (string | null | undefined)[]>('');
  readonly back = input(true);
  readonly menu = input(true);
  readonly footer = input(true);
  readonly helps = input<(HelpItem | null)[]>([]);

  protected readonly belongsTo = computed(() =>
    [this.subtitle()]
      .flat()
      .filter((text) => text?.trim())
      .join(' · '),
  );

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Over a list of any length, to the main one if there is one. */
  protected goToCommands(): void {
    const commands = this.element.querySelectorAll<HTMLElement>('kvx-screen-footer .center :is(button:enabled, a)');
    const shown = [...commands].filter((command) => command.offsetParent);
    (shown.find((command) => command.matches('.filled')) ?? shown[0])?.focus();
  }

  constructor() {
    const browser = inject(Title);
    const translate = inject(TranslateService);
    effect(() => {
      const title = this.title() && translate.translateRef(this.title());
      browser.setTitle(title ? `${title} · Korvex` : 'Korvex');
    });
  }
}
