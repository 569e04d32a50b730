/** A device from which a worker uses the client. */
export interface DeviceInfo {
  /** Absent until the server knows the device. */
  id?: number;
  appType: 'SHOP-APP' | 'SHOP-WEB' | 'SHOP-TABLET';
  appVersion?: string;
  browser: string;
  browserAgent: string;
  browserVersion: string;
  hardware?: 'DESKTOP' | 'TABLET' | 'MOBILE';
  /** Operating system, '-' when unknown. */
  platform: string;
  platformVersion: string;
  /** Bits a pixel. */
  screenColor: number;
  screenResolutionH: number;
  screenResolutionW: number;
  /** Sizes and diagonal in inches, one decimal. */
  screenSizeH: number;
  screenSizeW: number;
  screenDiagonal: number | null;
  workerId: number | null;
  /** Maker, model and unique id: known on phones and tablets only. */
  hardwareBrand?: string;
  hardwareVersion?: string;
  hardwareUuid?: string;
  /** Name of the model as the server knows it. */
  hardwareModel?: string | null;
  appSysid?: string;
  /** Name of the connected OBD adapter, '' when none. */
  statusObd?: string;
  /** Findings of the last compatibility check, as JSON text. */
  statusEnvironment?: string;
  networkIp?: string;
  /** Milliseconds the server took to answer. */
  responseLast?: number;
  /** When the record was gathered, ISO 8601 in UTC. */
  signLast: string;
}

/** Searched for as they stand: a null asks for devices without the value. */
export interface DeviceFilter {
  workerId?: number | null;
  appType?: string | null;
  hardwareVersion?: string | null;
  platform?: string | null;
}
