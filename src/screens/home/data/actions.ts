/*
 * Decides which round buttons a row has, how each one looks and what a press opens. actionsOf
 * builds the ordered list of actions from the row's circumstances, buttonOf turns an action's type
 * into an icon, a title and a disabled flag, and openAction takes the action itself and navigates.
 * An asset travels inside its action, so openAction needn't know which screen the row stands on.
 * No state is kept here: mode, accounts and network are passed in on each call.
 */
import { AppsFlyerEvent, RegistrationMethod, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import type { TextKey } from '@/i18n/t';
import { t } from '@/i18n/t';
import type { SolanaReceiveParams } from '@/navigation/params/links';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { type JettonMasterState, mapJettonToMasterState } from '@/sync/jettons/masterState';
import type { JettonViewModel } from '@/sync/jettons/useJetton';
import { Address } from '@/ton/address';
import type { IconName } from '@/ui/icons/paths';
import { openCardPage } from '../../card/data/openCardPage';

/**
 * The object and the type below share a name, so WalletActionType.Send works as a value and
 * WalletActionType as the union of those texts. `faces` must have an entry for each.
 */
export const WalletActionType = {
  Send: 'send',
  SendSolana: 'sendSolana',
  Receive: 'receive',
  Deposit: 'deposit',
  Buy: 'buy',
  Swap: 'swap',
  Scan: 'scan',
} as const;
export type WalletActionType = (typeof WalletActionType)[keyof typeof WalletActionType];

/**
 * For a jetton this holds the master's metadata, not the wallet's view model, since receiving
 * needs no balance or jetton wallet.
 */
type ReceivedAsset =
  | { type: 'ton' }
  | { type: 'jetton'; jetton: { master: Address; data: JettonMasterState } }
  | ({ type: 'solana' } & SolanaReceiveParams);

/** What a round button does. */
export type WalletAction =
  | { type: 'buy' | 'swap' | 'scan' }
  /** Without an asset the user picks one. */
  | { type: 'receive' | 'deposit'; asset?: ReceivedAsset }
  | { type: 'send'; jetton?: Pick<JettonViewModel, 'master' | 'wallet'> }
  /** SOL without a token's mint. */
  | { type: 'sendSolana'; token?: string };

/** The asset whose screen a row of buttons stands on. */
export type ActionAsset =
  { type: 'ton' } | { type: 'jetton'; jetton: JettonViewModel } | ({ type: 'solana' } & SolanaReceiveParams);

interface Row {
  isTestnet: boolean;
  isLedger?: boolean;
  /** Whether home shows the chain wallet, not its cards. */
  isWallet: boolean;
  hasAccounts: boolean;
  /** Whether the partner sells coins here. */
  canBuy: boolean;
  /** What the app's configuration says. */
  canSwap: boolean;
  /** None on home. */
  asset?: ActionAsset;
}

/** The buttons of a row, from left to right. */
export function actionsOf({ isTestnet, isLedger, isWallet, hasAccounts, canBuy, canSwap, asset }: Row): WalletAction[] {
  // A Solana asset gets its own pair of buttons and leaves early, so the testnet, hardware, buy
  // and swap flags have no say here. For SOL there is no mint and the token stays undefined.
  if (asset?.type === 'solana')
    return [
      { type: 'receive', asset },
      { type: 'sendSolana', token: asset.asset?.mint },
    ];
  // Only a jetton is converted. TON passes through as it is, and undefined stays undefined, which
  // later makes receive() open the list of assets.
  const received: ReceivedAsset | undefined =
    asset?.type === 'jetton'
      ? {
          type: 'jetton',
          jetton: { master: asset.jetton.master, data: mapJettonToMasterState(asset.jetton, isTestnet) },
        }
      : asset;
  // The order here is the order on the screen, and a condition that fails leaves `false` in its
  // place. On testnet in wallet mode without accounts this gives [false, receive, false, send,
  // scan], so three buttons remain.
  const actions: (WalletAction | false)[] = [
    !isTestnet && !isLedger && canBuy && { type: 'buy' },
    { type: hasAccounts ? 'deposit' : 'receive', asset: received },
    !isTestnet && canSwap && isWallet && { type: 'swap' },
    { type: 'send', jetton: asset?.type === 'jetton' ? asset.jetton : undefined },
    isWallet && { type: 'scan' },
  ];
  // Comparing with false also narrows the element type, so the result needs no cast.
  return actions.filter((action) => action !== false);
}

/** The wallet that a button works for. It may be in another mode than the row. */
interface Owner {
  isWallet: boolean;
  /** Of the card service. */
  accounts: readonly { id: string }[];
}

const faces: Record<WalletActionType, { icon: IconName; title: TextKey }> = {
  buy: { icon: 'buy', title: 'wallet.actions.buy' },
  receive: { icon: 'arrowDown', title: 'wallet.actions.receive' },
  deposit: { icon: 'arrowDown', title: 'wallet.actions.deposit' },
  swap: { icon: 'swap', title: 'wallet.actions.swap' },
  send: { icon: 'arrowUp', title: 'wallet.actions.send' },
  sendSolana: { icon: 'arrowUp', title: 'wallet.actions.send' },
  scan: { icon: 'scan', title: 'wallet.actions.scan' },
};

export function buttonOf(type: WalletActionType, { isWallet, accounts }: Owner) {
  const { icon, title } = faces[type];
  // Cards mode changes only send and receive. With no accounts both are disabled; for send this
  // fits pay(), which does nothing without an account. With one account, send is enabled and
  // titled as payments.
  const isForCards = !isWallet && (type === 'send' || type === 'receive');
  return {
    icon,
    title: t(isForCards && type === 'send' ? 'wallet.actions.payments' : title),
    isDisabled: isForCards && accounts.length === 0,
  };
}

interface ActionContext extends Owner {
  isTestnet: boolean;
  isLedger?: boolean;
  /** The hardware-wallet account's address. */
  ledgerAddress?: string;
  /**
   * Only the wallet's send reads this; the other actions ignore it.
   */
  fromHomeScreen?: boolean;
  /** Whether the card service's web app opens without an enrolment. */
  isCardAppReady: boolean;
  onScanned: (text: string) => void;
}

/** Does what a button says. */
export function openAction(action: WalletAction, navigation: TypedNavigation, around: ActionContext) {
  const { isLedger, fromHomeScreen } = around;
  switch (action.type) {
    case 'buy':
      return navigation.navigate('Buy');
    case 'swap':
      // On iOS and for a hardware wallet the swap opens directly; otherwise the SelectExchange
      // screen comes first.
      return isIos || isLedger ? navigation.navigateSwap() : navigation.navigate('SelectExchange');
    case 'scan':
      return navigation.navigateScanner({ callback: around.onScanned });
    case 'deposit':
      // Opens the same list as a receive without an asset, under another title. The action's asset
      // isn't used.
      return navigation.navigateReceiveAssets({ title: t('wallet.actions.deposit') }, isLedger);
    case 'receive':
      return receive(action.asset, navigation, around);
    case 'sendSolana':
      return navigation.navigateSolanaSimpleTransfer({ token: action.token });
    case 'send':
      // Campaigns count a press on Send as a registration too.
      trackAppsFlyerEvent(AppsFlyerEvent.CompletedRegistration, { method: RegistrationMethod.Create });
      // In cards mode the money comes from a card account, so the action's jetton plays no part.
      if (!around.isWallet) return pay(navigation, around);
      return navigation.navigateSimpleTransfer(
        {
          amount: null,
          target: null,
          stateInit: null,
          comment: null,
          callback: null,
          asset: action.jetton ? { type: 'jetton', master: action.jetton.master, wallet: action.jetton.wallet } : null,
        },
        { ledger: isLedger, fromHomeScreen },
      );
  }
}

/**
 * Goes from the least to the most specific: no asset, then Solana, then TON and jettons. Solana
 * has to leave before the hardware address is parsed, because it brings an address of its own.
 */
function receive(asset: ReceivedAsset | undefined, navigation: TypedNavigation, around: ActionContext) {
  const { isTestnet, isLedger, ledgerAddress } = around;
  if (!asset) return navigation.navigateReceiveAssets({ title: t('wallet.actions.receive') }, isLedger);
  if (asset.type === 'solana') return navigation.navigateSolanaReceive({ addr: asset.addr, asset: asset.asset });

  // Stays undefined unless a hardware account's address is known. It is written with bounceable
  // off, and marked for testnet when the network is one.
  const addr =
    isLedger && ledgerAddress
      ? Address.parse(ledgerAddress).toString({ bounceable: false, testOnly: isTestnet })
      : undefined;
  if (asset.type === 'ton') return navigation.navigateReceive({ addr }, isLedger);
  const { address, originalImage, image, symbol } = asset.jetton.data;
  // Takes the original picture first, then the 256 preview, then null. `??` falls through only on
  // null or undefined, so an empty text would be kept.
  const content = { icon: originalImage ?? image?.preview256 ?? null, name: symbol ?? '' };
  return navigation.navigateReceive({ addr, asset: { address, content } }, isLedger);
}

/** Opens a payment from the first card account. */
function pay(navigation: TypedNavigation, { isTestnet, isLedger, accounts, isCardAppReady }: ActionContext) {
  // The first account pays. An empty list gives undefined and the press ends without navigating.
  const [account] = accounts;
  if (!account) return;
  // Encoding keeps the id within one path segment: '7' gives /transfer/7, while 'a/b' would give
  // /transfer/a%2Fb.
  const target = { type: 'path', path: `/transfer/${encodeURIComponent(account.id)}`, query: {} } as const;
  openCardPage({ navigation, isTestnet, isLedger }, target, { isReady: isCardAppReady });
}
