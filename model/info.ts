/** Versions and addresses that the about dialog shows. */
export interface InfoData {
  restVersion: string;
  version: string;
  reportBugUrl: string;
  requestForDevUrl: string;
  helpUrl: string;
}
