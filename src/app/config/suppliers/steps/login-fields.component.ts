import { Component, inject, input } from '@angular/core';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { SupplierSetupStore } from '../supplier-setup.store';

/** Name and password of an account, as the supplier calls them. */
@Component({
  selector: 'kvx-login-fields',
  imports: [LabelEditComponent],
  template: `
    @let account = store.shopSupplier()!;
    <div class="field">
      <label for="shopSupplierUserName"><kvx-label-edit [ref]="nameLabel()" /></label>
      <input
        #user
        id="shopSupplierUserName"
        type="text"
        [value]="account.username ?? ''"
        (input)="store.change({ username: user.value })"
      />
    </div>
    <div class="field">
      <label for="shopSupplierPassword"><kvx-label-edit [ref]="passwordLabel()" /></label>
      <input
        #password
        id="shopSupplierPassword"
        type="password"
        autocomplete="new-password"
        [value]="account.password ?? ''"
        (input)="store.change({ password: password.value })"
      />
    </div>
  `,
  styles: ':host { display: contents; }',
})
export class LoginFieldsComponent {
  readonly nameLabel = input.required<string>();
  readonly passwordLabel = input.required<string>();
  protected readonly store = inject(SupplierSetupStore);
}
