import type { Integration } from '#model/integration';

export type AccountState = 'CONNECTED' | 'UPDATING' | 'MISSING';

export function accountState(account: Integration | null | undefined): AccountState {
  if (account?.status === 'ACTIVE' || account?.status === 'ON_HOLD') return 'CONNECTED';
  return account?.status === 'UPDATING' ? 'UPDATING' : 'MISSING';
}
