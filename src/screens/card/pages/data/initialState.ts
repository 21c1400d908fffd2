import { NuvelaUserState, type NuvelaUserStateRecord } from '@/sync/card/useNuvelaAccountStatus';
import type { NuvelaAccountsResult } from '@/sync/card/useNuvelaAccounts';
import { toScriptLiteral } from '@/tonconnect/pageScript';

/** The script that tells the web app what the wallet knows already. It holds the token: for the card origin alone. */
export function initialStateScript(
  status: NuvelaUserStateRecord | null,
  token: string | null,
  list: NuvelaAccountsResult | undefined,
): string {
  const user = status && {
    status: {
      state: status.state,
      kycStatus: (status.state === NuvelaUserState.NeedKyc && status.kycStatus) || null,
      suspended: status.suspended === true,
    },
    token,
  };
  const products = list?.type === 'private' && { accountsList: list.accounts, prepaidCards: list.prepaidCards };
  return `window.initialState = ${toScriptLiteral({ ...(user && { user }), ...products })};`;
}
