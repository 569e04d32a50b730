import { Component, computed, inject, signal } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { type SignUp, SupplierSetupStore } from '../supplier-setup.store';
import { LoginFieldsComponent } from './login-fields.component';

/** The shop's own login at PartsTech, through which several suppliers are reached. */
@Component({
  selector: 'kvx-parts-tech',
  imports: [IconComponent, LabelEditComponent, LoginFieldsComponent, StartsHereDirective, TranslatePipe],
  templateUrl: './parts-tech.component.html',
  styleUrl: './step.scss',
})
export class PartsTechComponent {
  protected readonly store = inject(SupplierSetupStore);
  private readonly dialogs = inject(DialogService);

  protected readonly regForm = signal<SignUp>({
    username: inject(LocalStorageService).getString('workerEmail') ?? '',
    password: '',
    ein: '',
  });
  protected readonly confirmPassword = signal('');
  protected readonly checkTerms = signal(false);
  protected readonly isConfirmPassword = computed(
    () => !!this.confirmPassword() && this.confirmPassword() === this.regForm().password,
  );
  protected readonly isDifferent = computed(
    () => !!this.confirmPassword() && !!this.regForm().password && !this.isConfirmPassword(),
  );
  protected readonly isReady = computed(
    () => Object.values(this.regForm()).every(Boolean) && this.checkTerms() && this.isConfirmPassword(),
  );

  protected change(changes: Partial<SignUp>): void {
    this.regForm.update((form) => ({ ...form, ...changes }));
    this.store.isTyped.set(true);
  }

  protected async signUp(): Promise<void> {
    if (this.isReady()) await this.store.signUpPt(this.regForm());
  }

  protected openTerms(): void {
    void this.dialogs.open(() => import('./terms.component').then((module) => module.TermsComponent), {
      size: 'modal-lg',
    });
  }
}
