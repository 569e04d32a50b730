import { inject, Injectable } from '@angular/core';
import { RepairItemService } from '#core/clients/repair-item.service';
import { ShopService } from '#core/clients/shop.service';
import { pause } from '#core/pause';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairItem } from '#model/repair';
import type { Worker } from '#model/worker';
import { DialogService } from '../dialog/dialog.service';
import { type MayAsk, WhoseHours } from './whose-hours';

/** What somebody has said of what they delete. */
export interface AboutDeletion {
  /** Nobody has worked the hours that stand on it. */
  isWorked?: false;
  /** What was read and complained about on it is another car's. */
  isOtherCar?: true;
}

interface Deleted {
  title: string;
  lines: readonly RepairItem[];
  workers: readonly Worker[];
  /** Keys, or simple markup. Without any, hours alone are asked about. */
  texts: readonly string[];
  /** Something on it was entered about its car. */
  isAboutCar?: boolean;
}

/** In milliseconds. */
const PATIENCE = 5000;

const load = () => import('./deletion.component').then((module) => module.DeletionComponent);

/** Whatever is to be asked before lines or an order are deleted stands in one dialog. */
@Injectable({ providedIn: 'root' })
export class Deletion {
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly whoseHours = inject(WhoseHours);
  private readonly items = inject(RepairItemService);
  private readonly shops = inject(ShopService);

  constructor() {
    // It may be needed where there is no line.
    load().catch(() => undefined);
  }

  /** Of a line that doesn't stand on the screen. What can't be asked for holds nobody up. */
  async askOfLine(id: number, mayAsk: MayAsk): Promise<AboutDeletion | undefined> {
    const known = Promise.all([this.items.getRepairItemById(id), this.shops.getStaff()]).catch(() => undefined);
    const [line, workers] = (await Promise.race([known, pause(PATIENCE)])) ?? [];
    if (!line || !workers || !this.whoseHours.leftOf([line], workers)) return {};
    return (await mayAsk()) ? this.ask({ title: 'LBL.LINES.DELETE', lines: [line], workers, texts: [] }) : undefined;
  }

  /** Nothing when they are to stay. */
  async ask({ title, lines, workers, texts, isAboutCar }: Deleted): Promise<AboutDeletion | undefined> {
    const hours = this.whoseHours.leftOf(lines, workers);
    const all = [...texts.map((text) => this.translate.translateMessage(text)), ...(hours ? [hours] : [])];
    if (!all.length) return {};
    const boxes = [hours && 'isWorked', isAboutCar && 'isOtherCar'].filter((box) => !!box);
    return this.dialogs.open<unknown, AboutDeletion>(load, {
      size: 'modal-sm',
      subject: all.join(),
      inputs: { title, texts: all, boxes },
    });
  }
}
