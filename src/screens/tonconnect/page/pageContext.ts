import type { TypedNavigation } from '@/navigation/typedNavigation';
import type { PageMessage } from '@/platform/pageView/types';
import type { LedgerTransport } from '@/security/ledger/useLedgerTransport';
import type { AskedWallet } from '@/tonconnect/checks';
import type { DeviceInfo } from '@/tonconnect/protocol';

/** The wallet that a host was opened with. */
export interface PageWallet extends AskedWallet {
  isLedger: boolean;
  device: DeviceInfo;
}

/** What a call has of the screen that shows its page. */
export interface PageHost {
  navigation: Pick<
    TypedNavigation,
    | 'navigateConnectAuth'
    | 'navigateTransfer'
    | 'navigateTonConnectSign'
    | 'navigateLedgerSignTransfer'
    | 'navigateSolanaTransfer'
  >;
  ledger: Pick<LedgerTransport, 'tonTransport' | 'onShowLedgerConnectionError'>;
  showError(message: string): void;
  /** Whether the user may be asked now: the screen is there, and its wallet is the one in use. */
  mayAsk(): boolean;
}

export interface PageContext extends PageHost {
  wallet: PageWallet;
  message: PageMessage;
  /** The page's URL without its query. */
  endpoint: string;
}

export const PAGE_DECLINE = 'User rejected';
