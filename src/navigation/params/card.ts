type Query = Record<string, string>;

/** A page of the card service's web app. */
export type NuvelaAppParams = (
  | { type: 'accounts' | 'create' | 'invite' | 'invitation' | 'settings' }
  | { type: 'account' | 'prepaid' | 'card' | 'createCard' | 'transaction' | 'topup'; id: string }
  | { type: 'transactions'; query: Query }
  | { type: 'path'; path: string; query: Query }
) & { ledger?: boolean };

export interface NuvelaLandingParams {
  endpoint: string;
  /** Opens after the enrolment. */
  onEnrollType: NuvelaAppParams;
  inviteId?: string;
  invitationId?: string;
}

export type ExchangesParams =
  | { type: 'wallet' | 'solana-wallet'; address: string; ticker: string; tokenContract?: string }
  | { type: 'nuvela'; nuvelaAccount: unknown };
