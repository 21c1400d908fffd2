type Query = Record<string, string>;

/** A page of the card service's web app. The route's name says whose it is. */
export type NuvelaAppParams =
  | { type: 'accounts' | 'create' | 'invite' | 'invitation' | 'settings' }
  | { type: 'account' | 'prepaid' | 'card' | 'createCard' | 'transaction' | 'topup'; id: string }
  | { type: 'transactions'; query: Query }
  | { type: 'path'; path: string; query: Query };

export type NuvelaAppParamsType = NuvelaAppParams['type'];

export interface NuvelaLandingParams {
  /** The web app's origin. */
  endpoint: string;
  /** Opens after the enrolment. */
  onEnrollType: NuvelaAppParams;
  inviteId?: string;
  invitationId?: string;
}

/** What a deposit needs to know of an account of the card service. */
export interface DepositAccount {
  address?: string | null;
  cryptoCurrency?: { ticker: string; tokenContract?: string };
}

export type ExchangesParams =
  | { type: 'wallet' | 'solana-wallet'; address: string; ticker: string; tokenContract?: string }
  | { type: 'nuvela'; nuvelaAccount: DepositAccount };
