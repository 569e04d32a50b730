import { Component, computed, inject, input, linkedSignal, type OnInit, output, signal } from '@angular/core';
import { ShopService } from '#core/clients/shop.service';
import { AppConstants } from '#core/settings/app-constants';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { AppSection } from '#model/worker';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';
import { DialogService } from '../dialog/dialog.service';
import { IconComponent } from '../icon/icon.component';
import { ImagePopupComponent } from '../image-gallery/image-popup.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { ConfirmService } from '../message/confirm.service';
import type { CropEditModalComponent } from './crop-edit-modal.component';
import { logoAddress, type LogoKind, logoKinds, type LogoType } from './logo-kinds';

const ACCEPTED = ['image/jpeg', 'image/png', 'image/jpg'];

/** Shows one of the shop's pictures, and lets it be replaced or removed. */
@Component({
  selector: 'change-logo',
  imports: [IconComponent, ImagePopupComponent, LabelEditComponent, LoadingSpinnerComponent, TranslatePipe],
  templateUrl: './change-logo.component.html',
  styleUrl: './change-logo.component.scss',
})
export class ChangeLogoComponent implements OnInit {
  readonly logoType = input.required<LogoType>();
  readonly imageHost = input<string>(AppConstants.absoluteUrl);
  /** Address of the current picture. */
  readonly logoImage = input<string | null>();
  readonly headerText = input('');
  readonly filesReqText = input('');
  readonly isCustomization = input(false);
  /** A click enlarges the picture. */
  readonly isGallery = input(false);
  readonly uploadBtnText = input('LBL.CONF_PROFILE.HOME_IMAGE_BTN.UPLOAD');
  readonly updateBtnText = input('LBL.CONF_PROFILE.HOME_IMAGE_BTN.UPDATE');
  readonly removeBtnText = input('LBL.CONF_PROFILE.HOME_IMAGE_BTN.REMOVE');
  /** The stored file's name; null when the picture was removed. */
  readonly onChange = output<string | null>();

  private readonly shops = inject(ShopService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly confirmations = inject(ConfirmService);
  protected readonly task = injectTask();

  protected kind?: LogoKind;
  protected defaultPicture = '';
  private readonly ownPicture = linkedSignal(() => this.logoImage() ?? '');
  protected readonly picture = computed(() => this.ownPicture() || this.defaultPicture);
  protected readonly isDefault = computed(() => this.picture() === this.defaultPicture);
  protected readonly enlarged = signal(false);

  ngOnInit(): void {
    this.kind = logoKinds[this.logoType()];
    this.defaultPicture = this.kind?.defaultPicture(this.imageHost()) ?? '';
  }

  protected async choose(kind: LogoKind, chooser: HTMLInputElement): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    const goesOn =
      this.isDefault() || (await this.confirmations.confirm(kind.updateTitle, 'Are you sure you want to update logo?'));
    if (goesOn) chooser.click();
  }

  protected async crop(kind: LogoKind, chooser: HTMLInputElement): Promise<void> {
    const files = [...chooser.files!];
    // Else the same file could not be chosen again.
    chooser.value = '';
    if (files.length !== 1 || !ACCEPTED.includes(files[0].type)) return;
    const dialog = await this.dialogs.show<CropEditModalComponent>(
      () => import('./crop-edit-modal.component').then((module) => module.CropEditModalComponent),
      { size: 'modal-lg', init: (modal) => void modal.showCropEditModal(files[0], kind.crop) },
    );
    dialog?.componentInstance!.onClose.subscribe((cutOut) => {
      dialog.close();
      if (cutOut) void this.save(kind, cutOut);
    });
  }

  protected async remove(kind: LogoKind): Promise<void> {
    if (!this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    if (!(await this.confirmations.confirmDeletion('Confirmation', kind.removeQuestion))) return;
    const answer = await this.task.run(() => kind.remove(this.shops));
    if (answer !== undefined) this.announce(null, '');
  }

  private async save(kind: LogoKind, cutOut: string): Promise<void> {
    const fileName = await this.task.run(async () => {
      const answer = await kind.upload(this.shops, cutOut.replace(/^data:image\/[a-z]+;base64,/, ''));
      return answer && (JSON.parse(answer) as string);
    });
    if (fileName) this.announce(fileName, cutOut);
  }

  private announce(fileName: string | null, picture: string): void {
    // The main menu shows this one.
    if (this.kind === logoKinds.HOME_IMAGE) {
      this.storage.setCustomFrontLogo(logoAddress('HOME_IMAGE', fileName, this.imageHost()) || this.defaultPicture);
    }
    this.onChange.emit(fileName);
    this.ownPicture.set(picture);
  }
}
