import { Location } from '@angular/common';
import { Component, inject, output } from '@angular/core';
import { Router } from '@angular/router';
import { IconButtonComponent } from '../icon/icon-button.component';

/** One step back in the history. A host may undo something on `back`, before the page changes. */
@Component({
  selector: 'kvx-back-button',
  imports: [IconButtonComponent],
  template: `<button
    kvx-icon-button
    class="kvx-back-button"
    icon="arrow_back"
    label="LBL.MAIN.BACK"
    (click)="goBack()"
  ></button>`,
})
export class BackButtonComponent {
  readonly back = output();
  private readonly location = inject(Location);
  private readonly router = inject(Router);

  goBack(): void {
    this.back.emit();
    // What has opened under the address of another screen leads back to that one.
    const isAddressKept = this.router.lastSuccessfulNavigation()?.extras.skipLocationChange;
    if (isAddressKept) void this.router.navigateByUrl(this.location.path());
    else this.location.back();
  }
}
