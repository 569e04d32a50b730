import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { SupplierSetupStore } from '../supplier-setup.store';
import { LoginFieldsComponent } from './login-fields.component';

/** The login that the supplier has given to the shop. */
@Component({
  selector: 'kvx-credentials',
  imports: [IconComponent, LabelEditComponent, LoginFieldsComponent, StartsHereDirective, TranslatePipe],
  template: `
    @let account = store.shopSupplier()!;
    @if (store.nexPartInfoAboutAuth(); as error) {
      <p class="error" role="alert"><kvx-icon name="error" />{{ error }}</p>
    }
    <form novalidate autocomplete="off" (submit)="$event.preventDefault(); store.requestRegistrationSupplier('link')">
      @if (store.isChannel()) {
        <div class="help">
          <strong><kvx-label-edit ref="LBL.AUTOPART.HOW_TO_FIND" /></strong>
          <p><kvx-label-edit ref="LBL.AUTOPART.YOU_CAN_FIND" /></p>
          <strong><kvx-label-edit ref="LBL.AUTOPART.WHAT_IF_I_CANT" /></strong>
          <p><kvx-label-edit ref="LBL.AUTOPART.IF_YOU_CANT" /></p>
          <p>
            <kvx-label-edit ref="LBL.AUTOPART.YOU_CAN_CONTACT" />
            @if (store.supplier()!.urlHome; as page) {
              {{ ('LBL.CONF_SUPPLIERS.VISIT' | translate).replace('{page}', page) }}
            }
          </p>
        </div>
        @for (field of store.asked(); track $index) {
          <div class="field">
            <label [htmlFor]="'credential' + $index">{{ field.label }}</label>
            <input
              #value
              name="credentialValue"
              autocomplete="new-password"
              [id]="'credential' + $index"
              [kvxStartsHere]="$first"
              [type]="field.type || 'text'"
              [value]="field.value ?? ''"
              (input)="store.changeField($index, value.value)"
            />
          </div>
        }
      } @else {
        @if (store.isNexpart()) {
          <div class="field">
            <label for="supplierTitle"><kvx-label-edit ref="LBL.AUTOPART.SUPPLIER" /></label>
            @if (store.isOwn()) {
              <input
                #title
                id="supplierTitle"
                name="shopSupplierPreference"
                type="text"
                maxlength="100"
                [value]="account.preference ?? ''"
                (input)="store.change({ preference: title.value })"
              />
            } @else {
              <input id="supplierTitle" type="text" name="supplierNameFull" disabled [value]="store.title()" />
            }
          </div>
        }
        <kvx-login-fields
          [nameLabel]="store.isNapa() ? 'LBL.CONF_SUPPLIERS.SHOP_ID' : 'LBL.CONF_SUPPLIERS.SMS_ID'"
          passwordLabel="LBL.CONF_SUPPLIERS.SMS_PASSWORD"
          [login]="account"
          (typed)="store.change($event)"
        />
      }
      <button type="submit" class="filled" [disabled]="!store.isChannel() && !(account.username && account.password)">
        <kvx-label-edit ref="LBL.CONF_SUPPLIERS.LINK_ACCOUNT" />
      </button>
    </form>
  `,
  styleUrl: './step.scss',
  styles: `
    .help p {
      margin-bottom: 10px;
    }
  `,
})
export class CredentialsComponent {
  protected readonly store = inject(SupplierSetupStore);
}
