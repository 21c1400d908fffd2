import type { DeepLinkType } from '@/core/links/linkForms';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { NuvelaAppParams, NuvelaLandingParams } from './card';
import type { TransferParams } from './transfer';

/** What home opens once, after the stack was replaced by it. */
export type HomeNavigateTo =
  | { type: 'tx'; transaction: TonTransaction }
  | { type: 'tonconnect-request'; request: TransferParams }
  | ({ type: 'nuvela-landing' } & Pick<NuvelaLandingParams, 'endpoint' | 'onEnrollType'>)
  | { type: 'nuvela-app'; params: NuvelaAppParams }
  | { type: 'deep-link'; deepLinkType: DeepLinkType };

export interface HomeParams {
  navigateTo?: HomeNavigateTo;
  /** Go on to the connection of a hardware wallet. */
  ledger?: boolean;
}
