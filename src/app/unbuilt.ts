import type { LedgerRoutes, RootRoutes, WalletRoutes } from '@/navigation/routes';
import type { LinkKind } from '@/screens/links/open/data/resolvedUrl';

/** What the tabs of home show. Some tabs have one screen for each of its modes. */
export type TabScreen =
  | 'TransactionsFragment'
  | 'NuvelaTransactionsFragment'
  | 'BrowserFragment'
  | 'NuvelaAIChatTab'
  | 'SettingsFragment'
  | 'NuvelaSettings';

/** What runs beside the screens for as long as the app does. */
export type Watcher =
  | 'AppStartEvent'
  | 'SessionStartEvent'
  | 'PushRegistration'
  | 'PendingSessions'
  | 'BlocksWatcher'
  | 'TransferNewsWatcher'
  | 'PendingWatcher'
  | 'NuvelaWatcher'
  | 'SolanaAccountWatcher'
  | 'SupportAuth'
  | 'AllowedDomains'
  | 'StoreFront'
  | 'DepositWatcher'
  | 'HintsPrefetcher'
  | 'TonconnectWatcher'
  | 'SessionWatcher';

/** What screens ask of a feature. Until it is there, the answer is "nothing". */
type Accessor = 'useIsNuvelaInvited' | 'useAppManifest';

type Named = keyof (RootRoutes & WalletRoutes & LedgerRoutes) | TabScreen | Watcher | Accessor | LinkKind;

/**
 * What is named in the app and not built yet. A screen in this list opens a quiet page; whoever builds it takes the name
 * off and enters the screen in its table.
 */
export const unbuilt = [] as const satisfies Named[];

export type Unbuilt = (typeof unbuilt)[number];
