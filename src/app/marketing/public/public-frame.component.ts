import { Component, DestroyRef, DOCUMENT, inject, input, type OnInit } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { CUSTOMER_SITE, type ShownShop } from './shown';

/** What customers see around a page of their shop. */
@Component({
  selector: 'kvx-public-frame',
  imports: [IconComponent, TranslatePipe],
  template: `
    <header>
      <div>
        @if (shop(); as shop) {
          <img alt="" [src]="shop.imageUrl ?? './assets/icon_site.png'" />
          <strong>{{ shop.shopName }}</strong>
        }
        <a class="button tonal" [href]="site">{{ signIn() | translate }}</a>
      </div>
    </header>
    <main><ng-content /></main>
    <div role="status">
      @if (success(); as text) {
        <p class="success"><kvx-icon name="check_circle" />{{ text }}</p>
      }
    </div>
  `,
  styleUrl: './public-frame.component.scss',
})
export class PublicFrameComponent implements OnInit {
  private readonly body = inject(DOCUMENT).body;
  private readonly destroyed = inject(DestroyRef);
  readonly shop = input<ShownShop>();
  /** The label of the way to the customer's own site. */
  readonly signIn = input.required<string>();
  /** Marks the document while the page is shown. */
  readonly name = input.required<string>();
  /** Told for a moment. */
  readonly success = input('');
  protected readonly site = CUSTOMER_SITE;

  ngOnInit(): void {
    const name = this.name();
    this.body.classList.add(name);
    this.destroyed.onDestroy(() => this.body.classList.remove(name));
  }
}
