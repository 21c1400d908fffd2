import type { ReactElement, ReactNode } from 'react';
import type { EdgeInsets } from 'react-native-safe-area-context';
import type { PageViewSettings } from '@/platform/pageView/types';
import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { OrderApp } from './transfer';

/** The interfaces that a page gets. */
export interface PageApi {
  useMainButton?: boolean;
  /** The page also draws under the status bar. */
  useStatusBar?: boolean;
  useToaster?: boolean;
  /** The loader stays until the page says that it is ready. */
  useEmitter?: boolean;
  /** This and the next three are for the origin that the view was opened with. */
  useAuthApi?: boolean;
  useWalletAPI?: boolean;
  useDappClient?: boolean;
  useSupportAPI?: boolean;
}

export interface NavigationOptions {
  /** The back key steps "back" in the page, may "close" the screen, or meets a "lock". Any other text: the system's way. */
  backPolicy: string;
  /** The accessory bar above the keyboard. */
  showKAV: boolean;
  lockScroll: boolean;
}

/** What whoever opens a page may say of its view. */
export interface WebViewProps extends PageApi, Omit<PageViewSettings, 'hideKeyboardAccessoryView'> {
  /** Runs before the scripts of the source's origin. */
  beforeLoadScript?: string;
  /** The wallet whose cards the page may add to the phone; the one in use when absent. */
  address?: Address;
  /** In place of the device's own insets. */
  defaultSafeArea?: Partial<EdgeInsets>;
  /** Covers the page in place of the spinner. */
  loader?: (state: { loaded: boolean }) => ReactNode;
  /** Before the page, or the back key, closes the screen. */
  onClose?: () => void;
  onEnroll?: (payload?: string) => void;
  onNavigationStateChange?: (state: { url: string }) => void;
  /** The view doesn't reload by itself. This is also what "Reload" does after a failure. */
  onContentProcessDidTerminate?: () => void;
}

export interface DAppWebViewParams {
  url: string;
  title?: string;
  useMainButton?: boolean;
  useStatusBar?: boolean;
  useQueryAPI?: boolean;
  useToaster?: boolean;
  /** The screen draws a header of its own. */
  header?: {
    title:
      | { type: 'component'; component: ReactElement }
      | { type: 'params'; params: { domain: string; title?: string } };
    onBack?: () => void;
    onClose?: () => void;
  };
  refId?: string;
  engine?: 'ton-connect' | 'quillon-x';
  defaultQueryParamsState?: Partial<NavigationOptions>;
  controls?: { back?: boolean; forward?: boolean; refresh?: boolean; share?: boolean };
  safeMode?: boolean;
  /** Back steps in the page's history. */
  lockNativeBack?: boolean;
  webViewProps?: WebViewProps;
  fullScreen?: boolean;
}

export interface SignParams {
  textCell: Cell;
  payloadCell: Cell;
  text?: string | null;
  callback: (ok: boolean, result: Cell | null) => void;
  /** Whose page asks. */
  app: OrderApp;
}
