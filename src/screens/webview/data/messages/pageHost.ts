import type { PageApi } from '@/navigation/params/webview';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { webOriginOf } from '@/platform/pageView/scripts';
import type { KeysAuth } from '@/security/keys/keysAuth';
import type { Address } from '@/ton/address';
import type { Toaster } from '@/ui/feedback/toastStack';
import type { LocalStorageStatus } from '../localStorageStatus';
import type { MainButtonAction } from './mainButton';
import type { SetNavigationOptionsAction } from './navigationOptions';
import type { StatusBar } from './statusBar';

/** All that a page's messages and addresses can reach. */
export interface PageHost {
  /** What the view was opened with. */
  sourceUrl: string;
  api: PageApi;
  navigation: TypedNavigation;
  authContext: KeysAuth;
  isTestnet: boolean;
  /** The wallet that the page belongs to. */
  address: Address | undefined;
  toaster: Toaster;
  statusBar: StatusBar;
  dispatchMainButton(action: MainButtonAction): void;
  dispatchNavigationOptions(action: SetNavigationOptionsAction): void;
  setLoaded(): void;
  /** Leaves the screen, once. */
  close(): void;
  /** Runs `open` only if the page may put something in front of the user now. */
  openForPage(open: () => unknown): void;
  onEnroll?(payload?: string): void;
  /** Hides the banner that led to the page. */
  setSubscribed(): void;
  updateLocalStorageStatus(found: Partial<LocalStorageStatus>): void;
  onSupport(): unknown;
  onSupportWithMessage(options: { message: string }): unknown;
}

export function haveOneOrigin(one: string, other: string): boolean {
  const origin = webOriginOf(one);
  return origin !== null && origin === webOriginOf(other);
}

/** Links and redirects bring other people's pages into a view. What its opener gave it is not theirs. */
export const isOwnPage = (address: string, { sourceUrl }: Pick<PageHost, 'sourceUrl'>): boolean =>
  haveOneOrigin(address, sourceUrl);
