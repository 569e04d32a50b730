export const messageMediaTypes = ['KVX_MSG', 'EMAIL', 'SMS', 'PUSH_NTF'] as const;
/** In-app message, e-mail, SMS, push notification. */
export type MessageMediaType = (typeof messageMediaTypes)[number];

/** Messages begin with R, notifications with N; RN and NN are unread. */
export type ChatStatus = 'RN' | 'RC' | 'NN' | 'NC';

/** What a customer is told without anybody writing to them: the keys of its texts. */
export type NoticeKey =
  | 'NOTIFICATION.TYPE.INSPECTION_DONE'
  | 'NOTIFICATION.TYPE.REPAIR_FINISHED'
  | 'NOTIFICATION.TYPE.NEW_LINK'
  | 'LBL.REPAIR.NOTIF_ITEM_REMOVED';

/** A message between shop and owner about a repair; without a repair it is a template. */
export interface ChatMessage {
  id: number | null;
  /** On templates and push notifications. */
  shopId?: number | null;
  repairId: number | null;
  /** Who wrote it for the shop: each worker has a draft of their own. */
  workerId?: number | null;
  mediaType: MessageMediaType | null;
  subject: string | null;
  message: string;
  image: string | null;
  /** To the owner, or to the shop. */
  direction: 'TO_OWNER' | 'TO_MECH';
  status: ChatStatus;
  timeSend: number | null;
  /** A message without it counts as unread. */
  timeRead: number | null;
  timeDone: number | null;
  /** Whom the writer had before them. Only sent: the vehicle may have been sold since. */
  ownerId?: number;
}

/** What a template may hold in place of a repair's data. */
export interface MessagePlaceholder {
  /** 0 to 25. */
  code: number;
  label: string;
  /** As it stands in a text: '[' + the label in lower case + ']'. */
  value: string;
}

/** Opens the public page of a repair to its owner. */
export interface OwnerPublicToken {
  token: string;
}
