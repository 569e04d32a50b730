/** Pushed by the server: there are new messages of a repair. */
export interface NotificationMessage {
  type: 'CHAT';
  payload: { repairId: number };
}
