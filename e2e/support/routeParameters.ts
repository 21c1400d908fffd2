/*
 * Builds one table that gives each route name its sample parameters, grouped under short form
 * names. The constants and small builders above the table are evaluated once, when the module
 * loads, and the table then refers to them, so several routes share the very same objects and a
 * change to one changes every screen that uses it. The mapped type requires an entry for every
 * route name and checks each form against that route's own parameters, while the form names
 * themselves are free strings. Times hang on a single clock reading, and addresses of wallets,
 * tokens and pools have to agree with each other wherever a form combines them.
 */
import type { Order, OrderMessage } from '@/navigation/params/transfer';
import type { ParamsOf, RouteName } from '@/navigation/routes';
import { formatTransaction } from '@/sync/history/formatTransactions';
import {
  madeUpContext,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpSolanaTransaction,
  madeUpTransaction,
} from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { appOrigin } from '../../localnet/hosts';
import { people, sampleWallets } from '../../localnet/people';

// Any screen can be opened with these, in a browser as with the phones' files: nothing here needs Node or a server.

/** A screen's forms that are worth a look, by what sets them apart. */
type Forms<Name extends RouteName> = Record<string, ParamsOf<Name>[0]>;

/**
 * Whole seconds, as the transaction builders below take them: 1,700,000,000,123 ms becomes
 * 1,700,000,000. Code that needs milliseconds multiplies by 1000 again. It is read once, so
 * offsets between samples stay exact, but the samples grow older while the module stays loaded.
 */
const now = Math.floor(Date.now() / 1000);
/**
 * Stands in wherever a route demands a callback. Functions can't be left out of those parameters,
 * and whatever a screen reports through this one is dropped, so a test can't learn the outcome
 * from it.
 */
const ignore = () => {};
/**
 * One form whose parameters are undefined, for routes that open without any. The key has to be
 * there: an empty object would also satisfy the type, but would give the route no form at all.
 */
const plain = { plain: undefined };

// Whom the local network seeds. The sample phrase opens the first two; one has the stakes, the other tokens and a history.
const [stakingWallet, wallet, alice, boris, restricted] = [
  sampleWallets.v4R2,
  sampleWallets.v5R1,
  people.alice,
  people.boris,
  people.restricted,
].map((person) => person.wallet.address.toString()) as [string, string, string, string, string];
/** The first account of the test device, whose keys only Node derives. */
const hardware = 'EQDWey_FGPhd3phmerdVXi-zUIujfyO4-29y_VT1yD0medCi';
/**
 * The first is the owner, sender and fee payer in the Solana forms, the second the recipient. The
 * transfer, the transaction around it and the pending one all have to name the same pair, or the
 * direction of the payment would no longer fit the owner.
 */
const [solanaWallet, solanaAlice] = [
  'DMiPr6Gi1LqPpieHrhwdKNFRf1BkZxhNZ9u8dJ18BCGq',
  'FPP21sbqhr2LPjSnJkw5NBetPubeFG4PsQFBxHj8noTq',
];

/**
 * The token's master contract, not anyone's balance. A holder's jetton wallet address follows from
 * the master and the owner together, so whoever changes this must also replace the jetton wallet
 * addresses written out in the table.
 */
const dollar = 'EQCxE6mUtQJKFnGfaROTKOt1lZbDiiX1kCixRv7Nw2Id_sDs';
/**
 * Amounts of this token are counted in its smallest unit: with 6 decimals, the 5,000,000 in the
 * Solana token transfer is 5 USDC. The mint alone is reused by the receive and token wallet forms.
 */
const usdc = { mint: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', symbol: 'USDC', decimals: 6 };
/**
 * One pool for all the staking forms, which pass it under different keys: "pool", "target" or
 * "current", as each route expects.
 */
const pool = 'EQDCjhZQxk2UfSaje6NgghEPsXvMir0eT8SEipbjkSUswYX_';

/**
 * The web app stays a bare origin because paths such as "/icon.png" are appended to it; a slash at
 * its end would double there. The extension is used as a complete address, so it carries its slash
 * already.
 */
const [webApp, extension] = [appOrigin('webApp'), `${appOrigin('extension')}/`];
/**
 * The app that a request claims to come from. The signing form spreads it and replaces only the
 * title; the TonConnect forms take just its title.
 */
const app = { title: 'Sample app', domain: '127.0.0.1', url: webApp };

/**
 * One transfer of 1.5 TON, which is 1,500,000,000 nanotons, with neither payload nor state init.
 * The overrides are spread last, so they win over the defaults, even when a field is passed as
 * undefined. Each call makes a new object. The Ledger signing form spreads the result and puts its
 * own comment object in place of the null payload.
 */
const message = (more: Partial<OrderMessage> = {}): OrderMessage => ({
  target: alice,
  amount: toNano('1.5'),
  amountAll: false,
  payload: null,
  stateInit: null,
  ...more,
});
/**
 * The number of arguments decides between a single transfer and a batch: two messages, one to
 * Alice and one to Boris, make the batch form. Called with nothing, it would give an order with an
 * empty list.
 */
const order = (...messages: OrderMessage[]): Order => ({ type: 'order', messages });

/**
 * An outgoing payment of 12 TON an hour ago. Addresses are kept as strings for the routes, so they
 * are parsed here, and the comment has to be a cell body rather than text.
 */
const paid = madeUpTransaction({
  time: now - 3600,
  sent: [{ party: Address.parse(alice), value: toNano('12'), body: commentBody('Concert tickets') }],
});
/**
 * Two recipients in one transaction, two hours ago. No value or body is given, so those come from
 * the builder's defaults.
 */
const batch = madeUpTransaction({ time: now - 7200, sent: [alice, boris].map((to) => ({ party: Address.parse(to) })) });
/**
 * The opposite direction, one day (86,400 seconds) ago. Here the party is a single object, whereas
 * sent messages form a list.
 */
const got = madeUpTransaction({
  time: now - 86_400,
  received: { party: Address.parse(boris), value: toNano('250'), body: commentBody('Now we are even') },
});
/**
 * The screens take the formatted shape rather than the raw transaction, so each sample goes
 * through the history's own formatter, with a made-up context created for that call.
 */
const transaction = (base: typeof paid) => ({ transaction: formatTransaction(base, madeUpContext()) });
/**
 * Shared by the ordinary and the Ledger transaction routes.
 */
const transactions = { sent: transaction(paid), received: transaction(got), batch: transaction(batch) };

/**
 * A function because two routes need it with different owners: the sample wallet and the hardware
 * one. The owner is both the source of the transfer and the holder, and the second argument must
 * be that owner's jetton wallet for the master used here. The amount is a string in the token's
 * smallest units, and the comment travels as a base64 cell.
 */
const jettonTransaction = (owner: string, jettonWallet: string) => ({
  sent: {
    transaction: madeUpJettonTransfer({
      transaction_now: now - 3600,
      source: owner,
      destination: alice,
      amount: '200000000',
      forward_payload: commentBody('Summer house').toBase64(),
    }),
    owner,
    master: dollar,
    wallet: jettonWallet,
  },
});

/**
 * Both forms are outgoing transfers to Alice that are not in the history yet. The amount is
 * negative because it leaves the wallet: 3.3 TON becomes -3,300,000,000. The first relies on the
 * builder's default status, the second is ten minutes old and marked as timed out.
 */
const pending = {
  sending: { transaction: madeUpRecord({ time: now, address: Address.parse(alice), amount: -toNano('3.3') }) },
  lost: {
    transaction: madeUpRecord({ time: now - 600, address: Address.parse(alice), status: 'timed-out' }),
  },
};

/**
 * 250,000,000 lamports are 0.25 SOL. The same object goes into the transaction below and into the
 * route's "transfer" field, so the two can't disagree. The pending form repeats the amount as a
 * bigint, which its type needs.
 */
const solTransfer = { fromUserAccount: solanaWallet, toUserAccount: solanaAlice, amount: 250_000_000 };
/**
 * The sender also pays the fee, and the list holds exactly the transfer that the screen is asked
 * to show.
 */
const solPaid = madeUpSolanaTransaction({
  timestamp: now - 3600,
  feePayer: solanaWallet,
  nativeTransfers: [solTransfer],
});

/**
 * The currency to exchange from. The calculation route adds the blockchain to it.
 */
const coin = { ticker: 'btc', name: 'BTC', fullName: 'Bitcoin', image: '', enabled: true, decimals: 8 };
/**
 * Despite its name, the argument may hold any field of the order, as the bitcoin form shows with
 * its currency, amount and pay-in address. It is spread last and so overrides even the id and the
 * dates. By default the order was created now and expires in an hour; seconds are turned into
 * milliseconds before they become ISO dates.
 */
const exchangeOrder = (status: Parameters<typeof madeUpOrder>[0] = {}) => ({
  changellyTransaction: madeUpOrder({
    id: 'order-1',
    payoutAddress: stakingWallet,
    createdAt: new Date(now * 1000).toISOString(),
    expiresAt: new Date((now + 3600) * 1000).toISOString(),
    ...status,
  }),
});

/**
 * Serves all four web view routes. Without "as const" the word "params" would widen to a string
 * and no longer match the header's type.
 */
const page = {
  url: appOrigin('page'),
  header: { title: { type: 'params', params: { domain: '127.0.0.1', title: 'Test page' } } },
  controls: { back: true, forward: true, refresh: true, share: true },
} as const;

/**
 * The literal types matter here too: "transfer" and "receive" have to stay those exact words for
 * the routes to accept them.
 */
const assets = { send: { viewType: 'transfer' }, receive: { viewType: 'receive' } } as const;
/**
 * The Ledger list takes this as it is, while the ordinary list spreads it and adds accounts and
 * cards.
 */
const products = { tokens: { type: 'jettons' } } as const;
/**
 * For the routes that only show a pool, with or without a Ledger.
 */
const nominatorPool = { pool };
/**
 * These name the pool as well as the action, unlike the liquid forms below, which carry the action
 * alone. No amount is given.
 */
const stakes = {
  topUp: { target: pool, action: 'top_up' },
  withdraw: { target: pool, action: 'withdraw' },
} as const;
/**
 * The action words match those of pool staking, but there is no target.
 */
const liquidStakes = { topUp: { action: 'top_up' }, withdraw: { action: 'withdraw' } } as const;
/**
 * Other words for the same pair of directions: "deposit" and "unstake" instead of "top_up" and
 * "withdraw". They aren't interchangeable between the routes.
 */
const usdeStakes = { deposit: { action: 'deposit' }, unstake: { action: 'unstake' } } as const;
/**
 * The endpoint is the local card service, so the landing screen loads from the local network. Both
 * landing routes, with and without a Ledger, use it.
 */
const landing = { plain: { endpoint: appOrigin('card'), onEnrollType: { type: 'accounts' } } } as const;

/** For each route, under its forms' names, what it may be opened with. */
export const routeParameters: { readonly [Name in RouteName]: Forms<Name> } = {
  Welcome: plain,
  LegalCreate: plain,
  LegalImport: plain,
  WalletImport: plain,
  WalletCreate: { first: undefined, additional: { additionalWallet: true } },
  WalletBackupInit: plain,
  WalletUpgrade: plain,
  BackupIntro: plain,
  PendingTransaction: pending,
  Sign: {
    plain: {
      textCell: beginCell().storeStringTail('I have read the test page').endCell(),
      payloadCell: beginCell().endCell(),
      text: 'I have read the test page',
      app: { ...app, title: 'Test page' },
      callback: ignore,
    },
  },
  Migration: plain,
  WalletImportSelector: plain,
  LedgerOnboarding: plain,
  DeveloperTools: plain,
  DeveloperToolsStorage: plain,
  DeveloperToolsErrorLogs: plain,
  DevDAppWebView: plain,
  PGPExport: plain,
  PGPImport: plain,
  PasscodeSetupInit: plain,
  KeyStoreMigration: plain,
  Home: plain,
  SimpleTransfer: {
    empty: undefined,
    filled: { target: alice, amount: toNano('1.5'), comment: 'Coffee' },
    solana: { blockchain: 'solana', target: solanaAlice, amount: '100000000' },
  },
  Transfer: {
    one: { order: order(message({ payload: commentBody('Coffee') })), text: 'Coffee' },
    batch: { order: order(message(), message({ target: boris })) },
    ofApp: { order: { ...order(message({ target: restricted })), app }, callback: ignore },
    tooMuch: { order: order(message({ amount: toNano('1000000') })) },
  },
  Receive: {
    reza: { type: 'ton' },
    token: { type: 'ton', asset: { address: dollar, content: { icon: null, name: 'Tether USD' } } },
  },
  ReceiveAssets: plain,
  LedgerReceiveAssets: plain,
  Swap: plain,
  ReceiveAssetsJettons: assets,
  ChangellyList: { plain: { currencyTo: 'usdton' } },
  ChangellyCalculation: { plain: { currencyTo: 'usdton', currencyFrom: { ...coin, blockchain: 'bitcoin' } } },
  ChangellyOrder: {
    unpaid: exchangeOrder(),
    bitcoin: exchangeOrder({
      fromCurrency: 'btc',
      network: 'bitcoin',
      amountExpectedFrom: '0.01',
      payinAddress: 'bc1q7a3f09cc41d65e2b88fa0e4d71c39b5a60e8d2f1c',
    }),
    finished: exchangeOrder({ status: 'finished' }),
  },
  Buy: plain,
  Assets: assets,
  ContactAssets: { send: { target: alice, viewType: 'transfer' } },
  Products: plain,
  ProductsList: { ...products, accounts: { type: 'nuvela-accounts' }, cards: { type: 'nuvela-cards' } },
  Dedust: plain,
  Changelly: plain,
  SelectExchange: plain,
  Transaction: transactions,
  JettonTransaction: jettonTransaction(wallet, 'EQBa_e-XW8aDxf9g0kqMQitD4kU1ZNofBBUCKTDCHkdZV30r'),
  TonConnectAuthenticate: {
    page: {
      type: 'callback',
      protocolVersion: 2,
      request: { manifestUrl: `${webApp}/tonconnect-manifest.json`, items: [{ name: 'ton_addr' }] },
      manifest: { name: app.title, url: webApp, iconUrl: `${webApp}/icon.png` },
      callback: ignore,
    },
    damagedLink: { type: 'link', query: { v: '2', id: 'aa', r: '{}' } },
  },
  TonConnectSign: {
    text: {
      data: {
        request: { method: 'signData', params: [{ type: 'text', text: 'I have read the terms' }], id: '1' },
        app: {
          date: now * 1000,
          name: app.title,
          url: webApp,
          iconUrl: `${webApp}/icon.png`,
          autoConnectDisabled: false,
          manifestUrl: `${webApp}/tonconnect-manifest.json`,
        },
        address: stakingWallet,
      },
      callback: ignore,
    },
  },
  Install: { plain: { url: extension, title: 'Sample notes' } },
  Authenticate: { lapsed: { session: 'c2FtcGxl' } },
  App: { plain: { url: extension } },
  ConnectApp: { plain: { url: webApp } },
  Review: { review: { type: 'review', url: extension }, report: { type: 'report', url: extension } },
  DeleteAccount: plain,
  Logout: plain,
  WalletBackupLogout: plain,
  StakingTransfer: stakes,
  LiquidStakingTransfer: liquidStakes,
  StakingCalculator: { plain: { target: pool } },
  StakingPoolSelector: { plain: { current: pool, callback: ignore } },
  StakingPoolSelectorLedger: { plain: { current: pool, callback: ignore } },
  StakingOperations: { plain: nominatorPool },
  StakingAnalytics: { plain: nominatorPool },
  LiquidWithdrawAction: plain,
  LiquidUSDeStakingTransfer: usdeStakes,
  LiquidUSDeStakingCalculator: plain,
  LiquidUSDeStakingUnstake: plain,
  Ledger: plain,
  LedgerDeviceSelection: plain,
  LedgerSelectAccount: plain,
  LedgerApp: plain,
  LedgerSimpleTransfer: { empty: undefined, filled: { target: alice, amount: toNano('1.5') } },
  LedgerReceive: { plain: { type: 'ton' } },
  LedgerSignTransfer: {
    plain: {
      order: { ...message(), type: 'ledger', payload: { type: 'comment', text: 'Coffee' } },
      text: 'Coffee',
      callback: ignore,
    },
  },
  LedgerTransaction: transactions,
  LedgerJettonTransactionPreview: jettonTransaction(hardware, 'EQDtZaMisR0Xfl3HFHqcdrzS3oy96b9-uxy-EYLpftfgjqVn'),
  LedgerPendingTransaction: pending,
  LedgerStakingTransfer: stakes,
  LedgerLiquidStakingTransfer: liquidStakes,
  LedgerStakingCalculator: { plain: { target: pool } },
  LedgerProductsList: products,
  LedgerSignData: plain,
  LedgerWalletSettings: plain,
  LedgerLiquidUSDeStakingTransfer: usdeStakes,
  LedgerLiquidUSDeStakingCalculator: plain,
  LedgerNuvelaLanding: landing,
  LedgerNuvela: { plain: { type: 'accounts' } },
  WalletBackup: plain,
  Security: plain,
  Contacts: { plain: undefined, picker: { callback: ignore } },
  Contact: { known: { address: alice }, unknown: { address: boris } },
  ContactNew: { empty: undefined, filled: { address: boris } },
  SpamFilter: plain,
  Currency: plain,
  Theme: plain,
  PasscodeSetup: plain,
  PasscodeChange: plain,
  BiometricsSetup: plain,
  WalletSettings: plain,
  AvatarPicker: { plain: { callback: ignore, hash: 3, initColor: 1 } },
  NewAddressFormat: plain,
  W5Update: plain,
  BounceableFormatAbout: plain,
  SearchEngine: plain,
  Language: plain,
  MandatoryAuthSetup: { plain: { callback: ignore } },
  NuvelaLanding: landing,
  Nuvela: { accounts: { type: 'accounts' }, create: { type: 'create' } },
  Exchanges: { plain: { type: 'wallet', address: stakingWallet, ticker: 'TON' } },
  SelectNuvelaMainAccount: plain,
  NuvelaAIChat: plain,
  DogsInvite: plain,
  Privacy: plain,
  Terms: plain,
  Scanner: { plain: { callback: ignore } },
  Alert: { plain: { title: 'Request expired', message: 'Ask the app for a new one', callback: ignore } },
  ScreenCapture: plain,
  AccountSelector: plain,
  AppStartAuth: plain,
  AppAuth: plain,
  DAppWebView: { plain: page },
  DAppWebViewModal: { plain: page },
  DAppWebViewLocked: { plain: page },
  DAppWebViewFull: { plain: page },
  AddressBook: { plain: { account: stakingWallet, onSelected: ignore } },
  SolanaTransfer: {
    sol: {
      type: 'order',
      order: { type: 'solana', target: solanaAlice, amount: 100_000_000n, token: null, comment: 'Coffee' },
    },
    token: {
      type: 'order',
      order: { type: 'solana', target: solanaAlice, amount: 5_000_000n, token: usdc, comment: null },
    },
    // 0.1 SOL for Alice.
    ofPage: {
      type: 'message',
      message:
        'AQABA7eaqd1UPp6zO4ePq8xnNBZoZjXYIXR9YA9+VwdZKPhi1b9KP8znF7A4i8wnSevBSK2ZabI/Re4bYF/Vh3hXasQAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAQICAAEMAgAAAADh9QUAAAAA',
      app: { domain: '127.0.0.1:4403' },
      callback: ignore,
    },
  },
  SolanaReceive: {
    sol: { addr: solanaWallet },
    token: { addr: solanaWallet, asset: { mint: usdc.mint, content: { icon: null, name: 'USD Coin' } } },
  },
  SolanaTransaction: {
    sent: { owner: solanaWallet, transaction: solPaid, transfer: { type: 'native', data: solTransfer } },
  },
  SolanaPendingTransaction: {
    sending: {
      owner: solanaWallet,
      transaction: {
        type: 'tx',
        id: 'sending',
        time: now,
        status: 'pending',
        tx: { amount: 250_000_000n, token: null, target: solanaAlice, sender: solanaWallet },
      },
    },
  },

  'Wallet-Stack': plain,
  Transactions: plain,
  Browser: plain,
  AIChatTab: plain,
  More: plain,

  Wallet: plain,
  Staking: { plain: nominatorPool },
  StakingPools: plain,
  LiquidStaking: plain,
  LiquidUSDeStaking: plain,
  JettonWallet: { plain: { owner: wallet, master: dollar } },
  SolanaWallet: { plain: { owner: solanaWallet } },
  SolanaTokenWallet: { plain: { owner: solanaWallet, mint: usdc.mint } },
  TonWallet: { plain: { owner: wallet } },

  LedgerHome: plain,
  LedgerTransactions: plain,
  LedgerSettings: plain,
  LedgerStaking: { plain: nominatorPool },
  LedgerStakingPools: plain,
  LedgerLiquidStaking: plain,
  LedgerLiquidUSDeStaking: plain,
  LedgerJettonWallet: { plain: { owner: hardware, master: dollar, isLedger: true } },
  LedgerTonWallet: { plain: { owner: hardware } },
};
