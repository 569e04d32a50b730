/** The way a supplier is reached. */
export type SupplierParent = 'NEXPART' | 'PARTSTECH' | 'ONLINE' | 'TOP';

/** A parts supplier, or a channel to one. */
export interface PartSupplier {
  /** Ends in _PRTC when reached through PartsTech, in _DIR for a direct account, in _NEXP for Nexpart. */
  id: string;
  /** A `SupplierParent`; the head of a group has another text, with ROOT in it. */
  parentId: string;
  /** 'ON' when offered. */
  status: string;
  /** Smaller first. */
  priority: number;
  nameShort: string;
  nameFull: string;
  /** Kind of link: 'partstech', 'online' and others; 'inprocess' and 'db15' are never offered. */
  smsPartnercompany: string | null;
  /** Of a PartsTech supplier the JSON text of its `SupplierCredentialField` list. */
  credentialsList: string | null;
  urlHome: string | null;
  logoImage?: string | null;
  checkPhone: string | null;
  checkEmail: string | null;
}

/** One thing a supplier asks for to open an account. */
export interface SupplierCredentialField {
  label: string;
  /** Of the input. */
  type: string;
  value: string | null;
}

/** Registration not confirmed yet, confirmed, linked but not in use, in use. */
export type ShopSupplierStatus = 'submit' | 'link' | 'off' | 'on';

/** The shop's account with a supplier. */
export interface ShopSupplier {
  id: number | null;
  shopId: number;
  supplierId: string;
  /** The shop's name for the account. */
  preference: string | null;
  username: string | null;
  password: string | null;
  subscriptionLevel: string | null;
  subscriptionCode: string | null;
  entryId: string | null;
  /** The chosen store. */
  locationId: string | null;
  credentials: SupplierCredentialField[] | null;
  status: ShopSupplierStatus;
}

/** One store of a supplier. */
export interface SupplierStore {
  id?: number | string;
  name: string | null;
  address: string | null;
  city: string | null;
  phone: string | null;
  locationId: string | number;
  /** The supplier's number of the store. */
  storeId?: string | null;
}

/** What PartsTech offers to the shop. */
export interface PartsTechSyncResult {
  /** The shop's account is linked. */
  syncResult: boolean;
  suppliers: PartSupplier[];
  currentLogin: string | null;
}

/** One field of the form by which a shop registers with Advance Auto Parts. */
export interface SupplierRegistrationField {
  /** A label key or a plain text. */
  label: string;
  value: string | null;
  internalName: string;
  /** Result of the last validation. */
  status?: 'OK' | 'WARN' | 'ERROR' | null;
  statusLabel?: string | null;
}
