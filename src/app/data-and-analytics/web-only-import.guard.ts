import { inject } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { PlatformService } from '#core/device/platform.service';
import { MessageModalService } from '#shared/message/message-modal.service';

/** The installed app has no files to import. */
export const webOnlyImportGuard: CanActivateFn = () => {
  if (!inject(PlatformService).isDevice()) return true;
  inject(MessageModalService).warning('Error', 'This feature works only on the website version.');
  return false;
};
