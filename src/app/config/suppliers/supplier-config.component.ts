import { Component, computed, inject } from '@angular/core';
import { hasStores } from '#core/clients/part-texts';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { CredentialsComponent } from './steps/credentials.component';
import { FirstStepComponent } from './steps/first-step.component';
import { PartsTechComponent } from './steps/parts-tech.component';
import { SupplierSetupStore } from './supplier-setup.store';

interface Step {
  state: 'complete' | 'current' | '';
  label: string;
}

/** One account with one supplier on its way: registered, linked, in use. */
@Component({
  selector: 'kvx-supplier-config',
  imports: [
    CheckboxSliderComponent,
    CredentialsComponent,
    EmptyComponent,
    FirstStepComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PartsTechComponent,
    TranslatePipe,
  ],
  providers: [SupplierSetupStore],
  templateUrl: './supplier-config.component.html',
  styleUrl: './supplier-config.component.scss',
})
export class SupplierConfigComponent {
  protected readonly store = inject(SupplierSetupStore);

  protected readonly steps = computed<Step[]>(() => {
    const isChannel = this.store.isChannel();
    const status = this.store.status();
    const place = { submit: 0, link: 1, off: 2, on: 2 }[status ?? 'submit'];
    const first = isChannel ? 'LBL.AUTOPART.PT_LOGIN' : 'LBL.CONF_SUPPLIERS.SUBMIT_REG';
    const registered = isChannel ? 'LBL.AUTOPART.PT_LINKED' : 'LBL.CONF_SUPPLIERS.COMPLETED';
    if (!status)
      return [{ state: 'complete', label: registered }, ...[1, 2].map((): Step => ({ state: '', label: '' }))];
    const labels = [
      [first, registered],
      ['LBL.CONF_SUPPLIERS.LINK_ACCOUNT', 'LBL.CONF_SUPPLIERS.LINKED'],
      [status === 'on' ? 'LBL.CONF_SUPPLIERS.ACTIVATED' : 'LBL.CONF_SUPPLIERS.ACTIVATE'],
    ];
    return labels.map(([current, complete], index) => {
      if (index > place) return { state: '', label: '' };
      return index < place ? { state: 'complete', label: complete } : { state: 'current', label: current };
    });
  });

  /** The supplier has something to say first. Of one with stores it is only where the shop buys. */
  protected readonly isHeld = computed(() => {
    const { isChannel, status, supplier, shopSupplier } = this.store;
    return isChannel() && status() !== 'link' && !hasStores(supplier()!.id!) && !!shopSupplier()?.preference;
  });

  protected switch(isOn: boolean): void {
    void this.store.requestRegistrationSupplier('check', isOn ? 'on' : 'off');
  }
}
