import { Component, input, output } from '@angular/core';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Account } from '../supplier-groups';

type Login = Partial<Pick<Account, 'username' | 'password'>>;

/** Name and password of an account, as the supplier calls them. */
@Component({
  selector: 'kvx-login-fields',
  imports: [LabelEditComponent, StartsHereDirective],
  template: `
    <div class="field">
      <label [htmlFor]="name() + 'UserName'"><kvx-label-edit [ref]="nameLabel()" /></label>
      <input
        #user
        type="text"
        [id]="name() + 'UserName'"
        [kvxStartsHere]="!login().username"
        [value]="login().username ?? ''"
        (input)="typed.emit({ username: user.value })"
      />
    </div>
    <div class="field">
      <label [htmlFor]="name() + 'Password'"><kvx-label-edit [ref]="passwordLabel()" /></label>
      <input
        #password
        type="password"
        autocomplete="new-password"
        [id]="name() + 'Password'"
        [kvxStartsHere]="!!login().username"
        [value]="login().password ?? ''"
        (input)="typed.emit({ password: password.value })"
      />
    </div>
  `,
  styles: ':host { display: contents; }',
})
export class LoginFieldsComponent {
  /** Of the two fields. */
  readonly name = input('shopSupplier');
  readonly nameLabel = input('LBL.CONF_SUPPLIERS.USERNAME');
  readonly passwordLabel = input('LBL.CONF_SUPPLIERS.PASSWORD');
  readonly login = input.required<Login>();
  readonly typed = output<Login>();
}
