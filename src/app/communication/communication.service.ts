import { inject, Injectable } from '@angular/core';
import { ChatService } from '#core/clients/chat.service';
import type { ReplacementData } from '#core/clients/placeholders';
import { RepairService } from '#core/clients/repair.service';
import { ShopService } from '#core/clients/shop.service';
import { OwnerService } from '#core/clients/owner.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { WorkerService } from '#core/clients/worker.service';
import { TranslateService } from '#core/translate/translate.service';
import type { ChatMessage } from '#model/chat';
import type { Repair } from '#model/repair';
import { type DataFilter, passes } from './message-filter';

/** A repair whose messages can be looked at. */
export interface CommunicationRepairOption {
  repairId: number;
  /** 0 is the current repair. */
  code: number;
  value: string;
  label: string;
}

export interface MessagesOfRepair {
  /** Those that pass the filter, the oldest first. */
  messages: ChatMessage[];
  currentRepair: Repair;
}

const LISTED_REPAIRS = 7;
const optionTexts = [
  ['C', 'CURR_REPAIR'],
  ['L', 'LAST_REPAIR'],
  ['P', 'PREV_REPAIR'],
];

/** What the screen of a repair's messages reads. */
@Injectable({ providedIn: 'root' })
export class CommunicationService {
  private readonly chats = inject(ChatService);
  private readonly repairs = inject(RepairService);
  private readonly shops = inject(ShopService);
  private readonly vehicles = inject(VehicleService);
  private readonly owners = inject(OwnerService);
  private readonly workers = inject(WorkerService);
  private readonly translate = inject(TranslateService);

  async getMessageOfRepairByRepairId(repairId: number, filter: DataFilter): Promise<MessagesOfRepair> {
    const currentRepair = await this.repairs.getRepairById(repairId);
    const messages = (currentRepair.chats ?? [])
      .filter((message) => passes(message, filter))
      .sort((one, other) => (one.timeSend ?? 0) - (other.timeSend ?? 0));
    return { messages, currentRepair };
  }

  /** The current repair, then others that are in the shop. */
  async getRepairsId(current: Repair): Promise<CommunicationRepairOption[]> {
    const others = await this.shops.getOwnersInProgress(LISTED_REPAIRS);
    const listed = [{ repairId: current.id, invoice: current.invoice }, ...others.slice(0, -1)];
    return listed.map(({ repairId, invoice }, code) => {
      const [value, text] = optionTexts[code] ?? [`R${code}`, 'REPAIR_LABEL'];
      const label = `${this.translate.translateRef(`LBL.COMMC_PAGE.${text}`)} #${invoice || repairId}`;
      return { repairId, code, value, label };
    });
  }

  /** What a message about the repair may speak of. The first read that fails is thrown, once the others have ended. */
  async getReplacementData(repair: Repair, accept: (data: ReplacementData) => void): Promise<void> {
    const reads = [
      repair.workerId && this.workers.getWorkerById(repair.workerId).then((worker) => accept({ worker })),
      this.shops.getShop().then((shop) => accept({ shop })),
      this.vehicles.getVehicleById(repair.vehicleId).then(async (vehicle) => {
        accept({ vehicle });
        // A finished repair stays with its customer when the car is sold.
        const ownerId = repair.owner?.id ?? vehicle.ownerId;
        if (!ownerId) return;
        const owner = await this.owners.getOwnerById(ownerId);
        accept({ owner, statuses: await this.chats.getStatuses(owner) });
      }),
      this.chats.getPubTokenForOwner(repair.id).then((ownerPubtoken) => {
        accept({ ownerPubtoken, repairLink: this.chats.getPublicLink(repair.id, ownerPubtoken.token) });
      }),
    ];
    const failed = (await Promise.allSettled(reads)).find((read) => read.status === 'rejected');
    if (failed) throw failed.reason;
  }
}
