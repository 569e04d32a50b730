import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { BackButtonComponent } from './back-button.component';
import type { HelpItem } from './help-item';
import { LogoWwwComponent } from './logo-www.component';
import { MenuButtonComponent } from './menu-button.component';
import { ScreenFooterComponent } from './screen-footer.component';

/**
 * The frame of a screen: a header with the title in the middle, the content, and a footer with the
 * screen's commands. Elements with `screenTitle` stand in place of the title, `screenSubtitle` below it,
 * `headerLeft` and `headerRight` beside it, `screenFooter` in the middle of the footer.
 */
@Component({
  selector: 'kvx-screen',
  imports: [BackButtonComponent, LogoWwwComponent, MenuButtonComponent, ScreenFooterComponent, TranslatePipe],
  templateUrl: './screen.component.html',
  styleUrls: ['./bar.scss', './screen.component.scss'],
})
export class ScreenComponent {
  /** A label key or a plain text. */
  readonly title = input('');
  readonly back = input(true);
  readonly menu = input(true);
  readonly footer = input(true);
  readonly helps = input<(HelpItem | null)[]>([]);
}
