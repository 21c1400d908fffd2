/*
 * Holds what the app knows by heart about public addresses: names, pictures, colours and whether a
 * payment needs a comment, in one table for each network. The addresses themselves are not here.
 * The settings list them as `id=address`, where the id is a key of these tables, and may add
 * `id.name` and `id.picture`. The build check looks up each id here and refuses those it doesn't
 * find, so renaming or removing a key breaks a build whose settings still use it. A party without
 * a name passes only when the settings give one.
 */
import { logos } from '@/core/money/logos';
import type { KnownWallet } from './knownWallets';

/** One without a name gets it from the settings, together with its address. */
export type KnownParty = Omit<KnownWallet, 'name'> & { name?: string };

/**
 * Taken out because several parties share them: the first stands for mining pools, nominators and
 * pool withdrawals, the second for one exchange on both networks. Parties such as the two
 * nominators have the same picture and the same colours, so only the name tells them apart on a
 * screen.
 */
const { Img_Pool: pool, Img_Okx: okx } = logos;

/**
 * Each of these pairs is one object that its parties share by reference, here across both
 * networks. Changing a colour in place through one party would recolour all the others, so a party
 * that needs its own shade gets its own object, as the marketplace has.
 */
const sky = { primary: '#65C6FF', secondary: '#DEEFFC' };
/**
 * Shared by a party of the main network and the tester of the other one, so a change of shade
 * shows on both.
 */
const blue = { primary: '#3595D3', secondary: '#BAD5E7' };
/**
 * Also the pair of parties that bring little else: the second and third channel have these colours
 * and nothing more, neither name nor picture, and depend on the settings for what they are called.
 */
const slate = { primary: '#2c3556', secondary: '#7f88b5' };
/**
 * The secondary colour is the deeper one here, while in the three pairs above it is the paler.
 * Code that draws with these can't count on the secondary being a light background.
 */
const red = { primary: '#ec557c', secondary: '#E01447' };
/**
 * A constant lets an entry set the flag by its bare name. Entries that don't need a comment leave
 * it out, so there it is undefined and not false: test whether it is set, and don't compare it
 * with false. Nothing reminds whoever adds an exchange without it, since the build check looks at
 * ids, addresses and names only, and the entry would pass as one that takes payments without a
 * comment.
 */
const requireMemo = true;

/** By the names under which the settings list their addresses. */
export const mainnetParties: Record<string, KnownParty> = {
  foundation: { name: 'TON Foundation', ic: logos.Img_Foundation, colors: blue },
  ftx: { name: 'FTX', ic: logos.Img_Ftx, colors: { primary: '#4EB4DB', secondary: '#BEDAE2' } },
  walletBot: { name: 'Wallet Bot', ic: logos.Img_WalletBot, requireMemo },

  miningPool: { name: 'Veskar Mining Pool', ic: pool, colors: sky },
  nominators1: { name: 'Veskar Nominators 1', ic: pool, colors: sky, requireMemo },
  nominators2: { name: 'Veskar Nominators 2', ic: pool, colors: sky, requireMemo },
  team1: { name: 'Veskar Team 1', ic: logos.Img_Team1, colors: sky, requireMemo },
  team2: { name: 'Veskar Team 2', ic: logos.Img_Team2, colors: sky, requireMemo },
  club1: { name: 'Club 1', ic: logos.Img_Club1, colors: sky, requireMemo },
  club2: { name: 'Club 2', ic: logos.Img_Club2, colors: sky, requireMemo },
  poolWithdraw1: { name: 'Veskar Pool Withdraw 1', ic: pool, colors: sky },
  poolWithdraw2: { name: 'Veskar Pool Withdraw 2', ic: pool, colors: sky },
  poolWithdraw3: { name: 'Veskar Pool Withdraw 3', ic: pool, colors: sky },
  poolWithdraw4: { name: 'Veskar Pool Withdraw 4', ic: pool, colors: sky },
  poolWithdraw5: { name: 'Veskar Pool Withdraw 5', ic: pool, colors: sky },
  infinityPool: { name: 'Infinity Mining Pool', ic: pool, colors: sky },

  marketplace: { ic: logos.Img_Marketplace, colors: { primary: '#9579F0', secondary: '#fff3b2' } },
  neocrypto: { ic: logos.Img_Neocrypto, colors: slate, requireMemo },
  tegroMoney: { name: 'Tegro Money bot', ic: logos.Img_TegroMoneyBot, colors: slate, requireMemo },
  tegroTon: { name: 'Tegro TON bot', ic: logos.Img_TegroTonBot, colors: slate, requireMemo },
  veskarClub: { name: 'Veskar Club', ic: logos.Img_Club1, colors: sky },
  channel1: { colors: slate, requireMemo },
  channel2: { colors: slate },
  channel3: { colors: slate },
  web3Ton: { name: 'Web3TON', ic: logos.Img_Web3Ton, colors: slate },
  company: { ic: logos.Img_Company, colors: slate },
  chuweeBoys: { name: 'TON Chuwee Boys', ic: logos.Img_TonChuweeBoys, colors: slate },
  ducks: { name: 'TON DUCKS', ic: logos.Img_TonDucks, colors: slate },
  tonTake: { name: 'TonTake', ic: logos.Img_TonTake, colors: slate },

  venera: {
    name: 'VENERA Exchange',
    ic: logos.Img_Venera,
    colors: { primary: '#8c5bd8', secondary: '#20d7e0' },
    requireMemo,
  },
  mexc: { name: 'MEXC', ic: logos.Img_Mexc, colors: { primary: '#16b979', secondary: '#259D68' }, requireMemo },
  epn1: { name: 'ePN Partners 1', ic: logos.Img_Epn1, colors: red, requireMemo },
  epn2: { name: 'ePN Partners 2', ic: logos.Img_Epn2, colors: red, requireMemo },
  lockups1: { name: 'Lockups 1', ic: logos.Img_Lockups1, colors: sky, requireMemo },
  lockups2: { name: 'Lockups 2', ic: logos.Img_Lockups2, colors: sky, requireMemo },
  liquidPool: { name: 'Veskar Liquid', ic: logos.Img_Liquid, colors: sky, requireMemo },

  bscBridge: { name: 'BSC Bridge' },
  bscBridgeCollector: { name: 'BSC Bridge Collector' },
  bscBridgeGovernance: { name: 'BSC Bridge Governance' },
  ethBridge: { name: 'ETH Bridge' },
  ethBridgeCollector: { name: 'ETH Bridge Collector' },
  ethBridgeGovernance: { name: 'ETH Bridge Governance' },
  bridgeOracle0: { name: 'Bridge Oracle 0' },
  bridgeOracle1: { name: 'Bridge Oracle 1' },
  bridgeOracle2: { name: 'Bridge Oracle 2' },
  bridgeOracle3: { name: 'Bridge Oracle 3' },
  bridgeOracle4: { name: 'Bridge Oracle 4' },
  bridgeOracle5: { name: 'Bridge Oracle 5' },
  bridgeOracle6: { name: 'Bridge Oracle 6' },
  bridgeOracle7: { name: 'Bridge Oracle 7' },
  bridgeOracle8: { name: 'Bridge Oracle 8' },
  orbitTonVault: { name: 'Orbit Bridge TON Vault' },
  orbitTonGovernance: { name: 'Orbit Bridge TON Governance' },
  orbitEthMinter: { name: 'Orbit Bridge ETH Minter' },
  orbitEthGovernance: { name: 'Orbit Bridge ETH Governance' },
  orbitKlaytnMinter: { name: 'Orbit Bridge KLAYTN Minter' },
  orbitKlaytnGovernance: { name: 'Orbit Bridge KLAYTN Governance' },
  orbitPolygonMinter: { name: 'Orbit Bridge POLYGON Minter' },
  orbitPolygonGovernance: { name: 'Orbit Bridge POLYGON Governance' },
  orbitWemixMinter: { name: 'Orbit Bridge WEMIX Minter' },
  orbitWemixGovernance: { name: 'Orbit Bridge WEMIX Governance' },

  telegram: { name: 'Telegram Team', ic: logos.Img_Telegram },
  fragment: { name: 'Fragment', ic: logos.Img_Fragment },
  publicFigure: {},
  cryptoBot: { name: 'CryptoBot', ic: logos.Img_CryptoBot, requireMemo },
  walletBot2: { name: 'Wallet Bot', ic: logos.Img_WalletBot, requireMemo },
  okx: { name: 'OKX', ic: okx, requireMemo },
  exmoDeposit: { name: 'EXMO Deposit', ic: logos.Img_ExmoDeposit, requireMemo },
  exmoWithdraw: { name: 'EXMO Withdraw', ic: logos.Img_Exmo, requireMemo },
  exmoColdStorage1: { name: 'EXMO Cold Storage 1', ic: logos.Img_ExmoColdStorage, requireMemo },
  exmoColdStorage2: { name: 'EXMO Cold Storage 2', ic: logos.Img_ExmoColdStorage, requireMemo },
  coinEx: { name: 'CoinEx', ic: logos.Img_Coinex, requireMemo },
  huobiDeposit: { name: 'Huobi Deposit', ic: logos.Img_Huobi, requireMemo },
  huobi: { name: 'Huobi', ic: logos.Img_Huobi, requireMemo },
  tonMobile: { name: 'TonMobile Service', ic: logos.Img_Tonmobile, requireMemo },
  kucoin: { name: 'Kucoin', ic: logos.Img_Kucoin, requireMemo },
  kucoinWithdraw: { name: 'Kucoin Withdraw', ic: logos.Img_Kucoin, requireMemo },
  lbank: { name: 'Lbank', ic: logos.Img_LbankInfo, requireMemo },
  rocketBot: { name: 'Rocket Bot', ic: logos.Img_RocketBot, requireMemo },
  xRocketBot: { name: 'xRocket Bot', requireMemo },
  bitGo: { name: 'BitGo FTX Bankruptcy Custody', ic: logos.Img_Bitgo, requireMemo },
  bybit: { name: 'Bybit', ic: logos.Img_Bybit, requireMemo },
  bitcom: { ic: logos.Img_Bitcom, requireMemo },
  avanChange: { name: 'AvanChange', ic: logos.Img_Avanchange, requireMemo },
  coinoneDeposit: { name: 'Coinone Deposit', requireMemo },
  coinoneWithdrawal: { name: 'Coinone Withdrawal', requireMemo },
  paribu: { name: 'Paribu', requireMemo },
  bingX: { name: 'BingX', requireMemo },
  fixedFloat: { name: 'FixedFloat', ic: logos.Img_Fixedfloat, requireMemo },
  exchangeService: { requireMemo },
  binance: { name: 'Binance', ic: logos.Img_Binance, requireMemo },
  getgemsMarketplace: { name: 'Getgems Marketplace', requireMemo },
  getgemsSales: { name: 'Getgems Sales', requireMemo },
  otcMarket: { name: 'OTC Market', requireMemo },
  megaton: { name: 'Megaton Finance', requireMemo },
  megatonDex: { name: 'Megaton Finance Dex', requireMemo },
  dex: { requireMemo },
};

/**
 * The testnet list in the settings is checked against this table alone: `kucoin=…` there names no
 * party, although the main table has it. An id that stands in both tables is two separate entries,
 * and nothing is inherited. The nominators and the exchange need a comment on the main network but
 * not here, and the nominators have other names. The tester has colours only, so `tester=…`
 * without `tester.name=…` stops the build with '"tester.name" is missing'.
 */
export const testnetParties: Record<string, KnownParty> = {
  nominators1: { name: 'Nominators 1', ic: pool, colors: sky },
  nominators2: { name: 'Nominators 2', ic: pool, colors: sky },
  tester: { colors: blue },
  okx: { name: 'OKX', ic: okx },
};
