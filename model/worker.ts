import type { WorkflowStep } from './workflow.ts';

export const AppSection = {
  CONFIGURATIONS: 'CONFIGURATIONS',
  APPOINTMENTS: 'APPOINTMENTS',
  QUOTAS_AND_REPAIRS: 'QUOTAS_AND_REPAIRS',
  CUSTOMERS_AND_VEHICLES: 'CUSTOMERS_AND_VEHICLES',
  ORDER_AND_INVENTORY: 'ORDER_AND_INVENTORY',
  AUTO_PARTS_IN_REPAIR: 'AUTO_PARTS_IN_REPAIR',
  AUTO_PARTS_SPECIFICATION: 'AUTO_PARTS_SPECIFICATION',
  REPORTS: 'REPORTS',
  EXPORT_AND_IMPORT: 'EXPORT_AND_IMPORT',
} as const;
export type AppSection = (typeof AppSection)[keyof typeof AppSection];

/** Each action is named by the permission field that answers it; the NON_MANAGER ones ask about others' records. */
export const PermissionAction = {
  READ: 'myGet',
  CREATE: 'myCreate',
  UPDATE: 'myUpdate',
  DELETE: 'myDelete',
  READ_NON_MANAGER: 'notmyGet',
  CREATE_NON_MANAGER: 'notmyCreate',
  UPDATE_NON_MANAGER: 'notmyUpdate',
  DELETE_NON_MANAGER: 'notmyDelete',
} as const;
export type PermissionAction = (typeof PermissionAction)[keyof typeof PermissionAction];

/** Granted, denied, or does not apply to the section. */
export type PermissionFlag = 'y' | 'n' | '-';

/** One worker's rights in one section: "my" for the worker's own records, "notmy" for everybody else's. */
export interface WorkerPermission extends Record<PermissionAction, PermissionFlag> {
  id: number;
  workerId: number;
  appSection: AppSection;
}

/** Rights of a role are read under these numbers in place of a worker id. */
export const RolePreset = { ADMINISTRATOR: 1, TECHNICIAN: 2, MANAGER: 3, OTHER: 9 } as const;
export type RolePreset = (typeof RolePreset)[keyof typeof RolePreset];

/** 'CONFIRMED' and '' are confirmed addresses; 'CRITICAL' is also reported by the compatibility check. */
export type EmailConfirmation = 'CONFIRMED' | '' | 'NEW' | 'CRITICAL' | null;

export interface Worker {
  id: number;
  shopId: number;
  nameFirst: string;
  nameLast: string;
  /** The sign-in name: digits, the country's calling code in front. */
  phone: string;
  email: string;
  /** A code of the list LBL.ROLES; 'MANAGER' and 'ADMIN' may manage the others. */
  role: string;
  language: string;
  /** 'OP' marks the shop's office phone, which is kept as a worker. */
  type?: string | null;
  /** Has left the shop: only the names are known. */
  isGone?: boolean;
  /** Only sent when it is set or changed; one that begins with '<ps>' is temporary. */
  passcode?: string;
  /** 't' while the passcode is temporary and must be changed. */
  tmp?: string | null;
  confirmEmail?: EmailConfirmation;
  /** Only in the answer of a sign-in. */
  token?: string;
}

/** What waits for a worker or a bay. */
export interface OpenWork {
  /** By the numbers of the repair orders. */
  orders: number[];
  /** When they begin. */
  bookings: number[];
  /** That the shop gives to the worker. */
  steps: WorkflowStep[];
}

/** Answer to the question whether a phone or an e-mail is taken. */
export interface ExistingWorker extends Worker {
  isShopActive: boolean;
}

/** Somebody who joins a shop that is known already. */
export type NewWorkerRequest = Required<
  Pick<Worker, 'email' | 'language' | 'nameFirst' | 'nameLast' | 'passcode' | 'phone' | 'shopId'>
>;

export interface SignInRequest {
  phoneNumber: string;
  password: string;
}
