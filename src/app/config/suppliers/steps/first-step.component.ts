import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { SupplierSetupStore } from '../supplier-setup.store';
import { LoginFieldsComponent } from './login-fields.component';
import { RegistrationComponent } from './registration.component';

/** How the shop gets an account with the supplier, unless it has one. */
@Component({
  selector: 'kvx-first-step',
  imports: [IconComponent, LabelEditComponent, LoginFieldsComponent, RegistrationComponent, RouterLink, TranslatePipe],
  templateUrl: './first-step.component.html',
  styleUrl: './step.scss',
})
export class FirstStepComponent {
  protected readonly store = inject(SupplierSetupStore);
}
