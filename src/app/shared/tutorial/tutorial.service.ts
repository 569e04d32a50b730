import { inject, Injectable } from '@angular/core';
import { AppConstants } from '#core/settings/app-constants';
import { DialogService } from '../dialog/dialog.service';
import { MessageModalService } from '../message/message-modal.service';

export interface Tutorial {
  title: string;
  /** The word for a step. */
  label: string;
  text: (step: number) => string;
  steps: number;
  /** Of the pictures on the server. */
  folder: string;
  /** Under this name the user may ask not to see it again. */
  id?: string;
}

const tutorials = {
  NEXPART: {
    title: 'Tutorial Nexpart',
    label: 'LBL.NEXPART.HELPER_STEP',
    text: (step) => `LBL.NEXPART.HELPER_STEP_${step}`,
    steps: 10,
    folder: AppConstants.IMAGE_PATH.NEXT_PART,
    id: 'NexpartHelper',
  },
  MAILCHIMP: {
    title: 'Tutorial Mailchimp',
    label: 'LBL.MAILCHIMP.HELPER_STEP',
    text: (step) => `LBL.MAILCHIMP.HELPER_STEP_${step}`,
    steps: 9,
    folder: AppConstants.IMAGE_PATH.MAILCHIMP_HELPER,
  },
} satisfies Record<string, Tutorial>;

@Injectable({ providedIn: 'root' })
export class TutorialService {
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageModalService);

  /** Ends when the tutorial is closed, at whichever step, and at once when nobody wants to see it any more. */
  async show(name: keyof typeof tutorials): Promise<void> {
    const tutorial: Tutorial = tutorials[name];
    if (tutorial.id && this.messages.dontShowDialog(tutorial.id)) return;
    await this.dialogs.open(() => import('./tutorial.component').then((module) => module.TutorialComponent), {
      inputs: { tutorial },
      size: 'modal-lg',
    });
  }
}
