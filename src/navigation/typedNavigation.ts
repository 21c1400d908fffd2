/*
 * Turns calls such as navigateTransfer into React Navigation actions on the screen that asked. The
 * named operations choose a route, often between a regular and a hardware-wallet variant, and send
 * it directly or through open, which weighs the options. Card-service screens first pass
 * openGated, which asks shouldTurnAuthOn and may show the app-lock setup with the real opening as
 * a callback. useTypedNavigation keeps one object for each navigation object, so components of one
 * screen share it.
 */
import { StackActions, useNavigation } from '@react-navigation/native';
import { getCurrentAddress } from '@/core/appState/appState';
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { captureError } from '@/core/log';
import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { requestCameraPermission } from '@/platform/cameraPermission';
import { getHasNuvelaProducts } from '@/sync/parties/hasNuvelaProducts';
import { parseAddress } from '@/ton/address';
import type { AlertParams } from '@/ui/screenActions';
import { type BaseNavigation, typedNavigate, typedNavigateAndReplaceAll, typedReplace } from './navigate';
import type { NuvelaAppParams, NuvelaLandingParams } from './params/card';
import type { SimpleTransferParams, SolanaSimpleTransferParams } from './params/transfer';
import type { ParamsOf, RouteName, Routes } from './routes';

/**
 * How open is to show a route. It doesn't read ledger: the operation must have picked the variant
 * by then. If push and replace are both set, push wins.
 */
interface Options {
  /** Opens the route's hardware-wallet variant. */
  ledger?: boolean;
  replace?: boolean;
  /** A new screen, also over one of the same route. */
  push?: boolean;
}

/** Whether a holder of card-service products has still to turn the app lock on. */
export function shouldTurnAuthOn(testOnly: boolean, isLedger?: boolean): boolean {
  // Checked first: with the lock on, neither address nor products matter.
  if (getLockAppWithAuthState()) return false;
  // The hardware wallet's address is kept as text and has to be parsed, while the account's own is
  // an Address already.
  const address = isLedger ? parseAddress(getLedgerSelected() ?? '') : getCurrentAddress().address;
  // No address means nothing to protect. Products are looked up by the address as text, so
  // testOnly must be that of the network in use, or the lookup is for another spelling.
  return !!address && getHasNuvelaProducts(address.toString({ testOnly }));
}

/** Moves between routes. Every operation works without the object too, so it can be handed to a button. */
export class TypedNavigation {
  constructor(readonly base: BaseNavigation) {}

  /**
   * Does more than pass the name on: a route that lies deeper gets its full path, params are
   * copied, and some routes, such as Transfer, open as a new screen each time.
   */
  readonly navigate = <Name extends RouteName>(route: Name, ...params: ParamsOf<Name>) =>
    typedNavigate(this.base, route, ...params);

  /**
   * Swaps screens only within the screen's own stack. For a route of another stack it navigates
   * instead.
   */
  readonly replace = <Name extends RouteName>(route: Name, ...params: ParamsOf<Name>) =>
    typedReplace(this.base, route, ...params);

  /**
   * Resets the stack to this one route, so nothing is left in it to go back to.
   */
  readonly navigateAndReplaceAll = <Name extends RouteName>(route: Name, ...params: ParamsOf<Name>) =>
    typedNavigateAndReplaceAll(this.base, route, ...params);

  readonly goBack = () => this.base.goBack();

  /** Closes the navigator that the screen stands in. */
  readonly dismiss = () => this.base.getParent()?.goBack();

  readonly popToTop = () => this.base.dispatch(StackActions.popToTop());

  readonly setOptions = (options: object) => this.base.setOptions(options);

  /**
   * The options come first because the params are a rest tuple. The default lets callers hand on
   * an optional argument as it is; without options this is a plain navigate.
   */
  private readonly open = <Name extends RouteName>(
    { replace, push }: Options | undefined = {},
    route: Name,
    ...params: ParamsOf<Name>
  ) => {
    // Sent straight to the navigator, so the route gets no path and must be known to this stack or
    // one around it.
    if (push) this.base.dispatch(StackActions.push(route, params[0]));
    else if (replace) this.replace(route, ...params);
    else this.navigate(route, ...params);
  };

  /** Card-service screens open only once the app lock is on, if the wallet has anything to protect there. */
  private readonly openGated = (testOnly: boolean, isLedger: boolean | undefined, open: () => void) => {
    if (!shouldTurnAuthOn(testOnly, isLedger)) return open();
    // The closure keeps route, params and options until the setup screen reports back. On true it
    // runs without a second check; on false nothing opens and the request is dropped.
    this.navigateMandatoryAuthSetup({ callback: (isSecured) => isSecured && open() });
  };

  // Home and wallets

  readonly navigateAndReplaceHome = (params?: Routes['Home']) => this.navigateAndReplaceAll('Home', params);

  readonly navigateLedgerApp = () => this.navigateAndReplaceAll('LedgerApp');

  readonly navigateTonWallet = (params: Routes['TonWallet'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerTonWallet' : 'TonWallet', params);

  /**
   * The flag stays in the params, so the screen sees it too; navigateTonWallet takes it as a
   * separate argument and doesn't pass it on.
   */
  readonly navigateJettonWallet = (params: Routes['JettonWallet']) =>
    this.navigate(params.isLedger ? 'LedgerJettonWallet' : 'JettonWallet', params);

  readonly navigateProductsList = (params: Routes['ProductsList']) =>
    this.navigate(params.isLedger ? 'LedgerProductsList' : 'ProductsList', params);

  readonly navigateAssets = (params: Routes['Assets']) => this.navigate('Assets', params);

  readonly navigateContactAssets = (params: Routes['ContactAssets']) => this.navigate('ContactAssets', params);

  // Transfers

  readonly navigateSimpleTransfer = (
    { blockchain: _, ...params }: SimpleTransferParams,
    options?: Options & { fromHomeScreen?: boolean },
  ) => {
    // The caller's chain has been taken out of params by now. The ledger comes before
    // fromHomeScreen: with both set and solana given, LedgerSimpleTransfer still opens with ton.
    // Without the ledger, fromHomeScreen sends no blockchain at all.
    if (options?.ledger) this.open(options, 'LedgerSimpleTransfer', { ...params, blockchain: 'ton' });
    // From home, the recipient decides on the chain.
    else this.open(options, 'SimpleTransfer', options?.fromHomeScreen ? params : { ...params, blockchain: 'ton' });
  };

  readonly navigateTransfer = (params: Routes['Transfer']) => this.navigate('Transfer', params);

  readonly navigateLedgerSignTransfer = (params: Routes['LedgerSignTransfer']) =>
    this.navigate('LedgerSignTransfer', params);

  readonly navigateAddressBook = (params: Routes['AddressBook']) => this.navigate('AddressBook', params);

  // History

  readonly navigateTonTransaction = (transaction: Routes['Transaction']['transaction'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerTransaction' : 'Transaction', { transaction });

  /**
   * The hardware variant's name also ends in Preview, so it can't be built by putting Ledger in
   * front.
   */
  readonly navigateJettonTransaction = (params: Routes['JettonTransaction'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerJettonTransactionPreview' : 'JettonTransaction', params);

  readonly navigatePendingTx = (params: Routes['PendingTransaction']) =>
    this.navigate(params.isLedger ? 'LedgerPendingTransaction' : 'PendingTransaction', params);

  // Receiving

  readonly navigateReceive = (params?: Routes['Receive'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerReceive' : 'Receive', { ...params, type: 'ton' });

  readonly navigateReceiveAssets = (params?: Routes['ReceiveAssets'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerReceiveAssets' : 'ReceiveAssets', params);

  readonly navigateReceiveAssetsJettons = (params: Routes['ReceiveAssetsJettons']) =>
    this.navigate('ReceiveAssetsJettons', params);

  readonly navigateScanner = async (params: Routes['Scanner']) => {
    // The scanner opens only once the request has settled. A failed request is reported and
    // doesn't stop it, and the answer isn't looked at, so the screen must cope with a refusal.
    await requestCameraPermission().catch((error) => captureError(error, 'navigateScanner:permission'));
    this.navigate('Scanner', params);
  };

  // Staking

  readonly navigateStakingPools = (isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerStakingPools' : 'StakingPools');

  readonly navigateStakingPool = (params: Routes['Staking'], options?: Options) =>
    this.open(options, options?.ledger ? 'LedgerStaking' : 'Staking', params);

  readonly navigateStakingTransfer = (params: Routes['StakingTransfer'], options?: Options) =>
    this.open(options, options?.ledger ? 'LedgerStakingTransfer' : 'StakingTransfer', params);

  readonly navigateStakingCalculator = (params: Routes['StakingCalculator'], isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerStakingCalculator' : 'StakingCalculator', params);

  readonly navigateLiquidStakingTransfer = (params: Routes['LiquidStakingTransfer'], options?: Options) =>
    this.open(options, options?.ledger ? 'LedgerLiquidStakingTransfer' : 'LiquidStakingTransfer', params);

  /**
   * The hardware wallet skips the step in between and goes straight to its transfer route, with
   * the action set to withdraw.
   */
  readonly navigateLiquidWithdrawAction = (isLedger?: boolean) =>
    isLedger
      ? this.navigate('LedgerLiquidStakingTransfer', { action: 'withdraw' })
      : this.navigate('LiquidWithdrawAction');

  readonly navigateLiquidUSDeStakingTransfer = (params: Routes['LiquidUSDeStakingTransfer'], options?: Options) =>
    this.open(options, options?.ledger ? 'LedgerLiquidUSDeStakingTransfer' : 'LiquidUSDeStakingTransfer', params);

  readonly navigateLiquidUSDeStakingCalculator = (isLedger?: boolean) =>
    this.navigate(isLedger ? 'LedgerLiquidUSDeStakingCalculator' : 'LiquidUSDeStakingCalculator');

  readonly navigateLiquidUSDeStakingUnstake = (isLedger?: boolean) =>
    isLedger
      ? this.navigate('LedgerLiquidUSDeStakingTransfer', { action: 'unstake' })
      : this.navigate('LiquidUSDeStakingUnstake');

  // Card service

  readonly navigateNuvelaLanding = (
    { isLedger, endpoint, onEnrollType, inviteId, invitationId }: NuvelaLandingParams & { isLedger?: boolean },
    testOnly: boolean,
  ) =>
    this.openGated(testOnly, isLedger, () =>
      this.navigate(isLedger ? 'LedgerNuvelaLanding' : 'NuvelaLanding', {
        endpoint,
        onEnrollType,
        inviteId,
        invitationId,
      }),
    );

  /**
   * The same flag picks the address that the gate checks and the route, so both concern one
   * account. Replace applies to the card screen only; the setup screen before it opens with
   * navigate.
   */
  readonly navigateNuvela = (params: NuvelaAppParams, testOnly: boolean, isLedger?: boolean, replace?: boolean) =>
    this.openGated(testOnly, isLedger, () => this.open({ replace }, isLedger ? 'LedgerNuvela' : 'Nuvela', params));

  readonly navigateExchanges = (params: Routes['Exchanges']) => this.navigate('Exchanges', params);

  // Web apps

  readonly navigateConnectAuth = (params: Routes['TonConnectAuthenticate']) =>
    this.navigate('TonConnectAuthenticate', params);

  readonly navigateTonConnectSign = (params: Routes['TonConnectSign']) => this.navigate('TonConnectSign', params);

  readonly navigateSign = (params: Routes['Sign']) => this.navigate('Sign', params);

  readonly navigateReview = (params: Routes['Review']) => this.navigate('Review', params);

  readonly navigateDAppWebView = (params: Routes['DAppWebView']) => {
    // Full screen wins over the locked back key: with both set the route is DAppWebViewFull, and
    // lockNativeBack still reaches it in the params.
    const route = params.fullScreen ? 'DAppWebViewFull' : params.lockNativeBack ? 'DAppWebViewLocked' : 'DAppWebView';
    this.navigate(route, params);
  };

  readonly navigateDAppWebViewModal = (params: Routes['DAppWebViewModal']) => this.navigate('DAppWebViewModal', params);

  // Swaps and exchanges

  readonly navigateSwap = () => this.navigate('Swap');

  readonly navigateChangellyList = (params: Routes['ChangellyList']) => this.navigate('ChangellyList', params);

  readonly navigateChangellyCalculation = (params: Routes['ChangellyCalculation']) =>
    this.navigate('ChangellyCalculation', params);

  readonly navigateChangellyOrder = (params: Routes['ChangellyOrder']) => this.navigate('ChangellyOrder', params);

  // Hardware wallet

  readonly navigateLedgerDeviceSelection = (
    params?: Routes['LedgerDeviceSelection'],
    options?: Pick<Options, 'replace'>,
  ) => this.open(options, 'LedgerDeviceSelection', params);

  readonly navigateLedgerSelectAccount = (params?: Routes['LedgerSelectAccount']) =>
    this.navigate('LedgerSelectAccount', params);

  // Solana

  readonly navigateSolanaWallet = (params: Routes['SolanaWallet']) => this.navigate('SolanaWallet', params);

  readonly navigateSolanaTokenWallet = (params: Routes['SolanaTokenWallet']) =>
    this.navigate('SolanaTokenWallet', params);

  /**
   * Shares the SimpleTransfer route with TON, so blockchain is what tells the two apart. It is set
   * last and so overrides a value in params.
   */
  readonly navigateSolanaSimpleTransfer = (
    params: SolanaSimpleTransferParams,
    options?: Pick<Options, 'replace' | 'push'>,
  ) => this.open(options, 'SimpleTransfer', { ...params, blockchain: 'solana' });

  readonly navigateSolanaTransfer = (params: Routes['SolanaTransfer']) => this.navigate('SolanaTransfer', params);

  readonly navigateSolanaReceive = (params: Routes['SolanaReceive']) => this.navigate('SolanaReceive', params);

  readonly navigateSolanaTransaction = (params: Routes['SolanaTransaction']) =>
    this.navigate('SolanaTransaction', params);

  readonly navigatePendingSolanaTransaction = (params: Routes['SolanaPendingTransaction']) =>
    this.navigate('SolanaPendingTransaction', params);

  // Security and notices

  readonly navigateMandatoryAuthSetup = (params: Routes['MandatoryAuthSetup']) =>
    this.navigate('MandatoryAuthSetup', params);

  readonly navigateScreenCapture = () => this.navigate('ScreenCapture');

  /**
   * Without replace an alert is a new screen, also over another alert; with it the alert takes the
   * current screen's place.
   */
  readonly navigateAlert = (params: AlertParams, replace?: boolean) => this.open({ replace }, 'Alert', params);
}

/**
 * Weak keys let an entry go together with its screen's navigation object.
 */
const ofScreen = new WeakMap<object, TypedNavigation>();

/** The operations of the nearest screen. They stay the same for as long as it does. */
export function useTypedNavigation(): TypedNavigation {
  const base = useNavigation<BaseNavigation>();
  // Created at the first call and found again at later ones, so the object can be an effect's
  // dependency without running it anew, and a rerender doesn't build the operations again.
  let navigation = ofScreen.get(base);
  if (!navigation) {
    navigation = new TypedNavigation(base);
    ofScreen.set(base, navigation);
  }
  return navigation;
}
