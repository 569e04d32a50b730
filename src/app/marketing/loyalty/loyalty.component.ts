import { Component, output } from '@angular/core';

@Component({ selector: 'kvx-loyalty', template: '' })
export class LoyaltyComponent {
  /** The account for e-mail has to be set up first. */
  readonly changePageToEmail = output();
}
