/** The outside services a shop may be linked to, each with its packages. */
export interface IntegrationPackages {
  /** Vehicle history. */
  CARFAX: 'CARFAX_PACKAGE';
  /** Repair documentation. */
  TECHDOC: 'CHILTON' | 'HAYNES';
  /** E-mail marketing. */
  ACCNT: 'CHIMP';
}

/** Only 'ACTIVE' is in force; the e-mail service also counts as connected while 'ON_HOLD'. */
export type IntegrationStatus = 'ACTIVE' | 'ON_HOLD' | 'UPDATING' | 'NOT_YET';

/** The shop's link to one outside service. */
export interface Integration {
  id: number;
  status: IntegrationStatus | null;
  /** The account there; for repair documentation the number of the library card. */
  username: string | null;
  accountId: string | null;
  serviceUrl: string | null;
  /** Whatever the service needs. */
  metaData: string | null;
}
