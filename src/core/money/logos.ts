import usde from '../../../assets/coins/usde.webp';
import usdt from '../../../assets/coins/usdt.webp';
import usdy from '../../../assets/coins/usdy.webp';
import xaut from '../../../assets/coins/xaut.webp';
import avanchange from '../../../assets/logos/avanchange.webp';
import binance from '../../../assets/logos/binance.webp';
import bitcom from '../../../assets/logos/bitcom.webp';
import bitgo from '../../../assets/logos/bitgo.webp';
import bybit from '../../../assets/logos/bybit.webp';
import cashback from '../../../assets/logos/cashback.webp';
import club1 from '../../../assets/logos/club1.webp';
import club2 from '../../../assets/logos/club2.webp';
import coinex from '../../../assets/logos/coinex.webp';
import company from '../../../assets/logos/company.webp';
import cryptoBot from '../../../assets/logos/cryptoBot.webp';
import dedust from '../../../assets/logos/dedust.webp';
import epn1 from '../../../assets/logos/epn1.webp';
import epn2 from '../../../assets/logos/epn2.webp';
import exmo from '../../../assets/logos/exmo.webp';
import exmoColdStorage from '../../../assets/logos/exmoColdStorage.webp';
import exmoDeposit from '../../../assets/logos/exmoDeposit.webp';
import fixedfloat from '../../../assets/logos/fixedfloat.webp';
import foundation from '../../../assets/logos/foundation.webp';
import fragment from '../../../assets/logos/fragment.webp';
import ftx from '../../../assets/logos/ftx.webp';
import huobi from '../../../assets/logos/huobi.webp';
import kucoin from '../../../assets/logos/kucoin.webp';
import lbankInfo from '../../../assets/logos/lbankInfo.webp';
import liquid from '../../../assets/logos/liquid.webp';
import lockups1 from '../../../assets/logos/lockups1.webp';
import lockups2 from '../../../assets/logos/lockups2.webp';
import marketplace from '../../../assets/logos/marketplace.webp';
import mexc from '../../../assets/logos/mexc.webp';
import neocrypto from '../../../assets/logos/neocrypto.webp';
import neocryptoLogo from '../../../assets/logos/neocryptoLogo.webp';
import nominators from '../../../assets/logos/nominators.webp';
import nuvela from '../../../assets/logos/nuvela.webp';
import okx from '../../../assets/logos/okx.webp';
import pool from '../../../assets/logos/pool.webp';
import rocketBot from '../../../assets/logos/rocketBot.webp';
import team1 from '../../../assets/logos/team1.webp';
import team2 from '../../../assets/logos/team2.webp';
import tegroMoneyBot from '../../../assets/logos/tegroMoneyBot.webp';
import tegroTonBot from '../../../assets/logos/tegroTonBot.webp';
import telegram from '../../../assets/logos/telegram.webp';
import tonChuweeBoys from '../../../assets/logos/tonChuweeBoys.webp';
import tonDucks from '../../../assets/logos/tonDucks.webp';
import tonmobile from '../../../assets/logos/tonmobile.webp';
import tonTake from '../../../assets/logos/tonTake.webp';
import venera from '../../../assets/logos/venera.webp';
import walletBot from '../../../assets/logos/walletBot.webp';
import web3Ton from '../../../assets/logos/web3Ton.webp';
import zadaduriz1 from '../../../assets/logos/zadaduriz1.webp';
import zadaduriz2 from '../../../assets/logos/zadaduriz2.webp';

/** Pictures of outside parties, by the names that tables and screens use. They fill a square, to be cut to a circle. */
export const logos = {
  // Exchanges and their wallets
  Img_Avanchange: avanchange,
  Img_Binance: binance,
  Img_Bitcom: bitcom,
  Img_Bitgo: bitgo,
  Img_Bybit: bybit,
  Img_Coinex: coinex,
  Img_Exmo: exmo,
  Img_ExmoColdStorage: exmoColdStorage,
  Img_ExmoDeposit: exmoDeposit,
  Img_Fixedfloat: fixedfloat,
  Img_Ftx: ftx,
  Img_Huobi: huobi,
  Img_Kucoin: kucoin,
  Img_LbankInfo: lbankInfo,
  Img_Mexc: mexc,
  Img_Okx: okx,
  Img_Venera: venera,
  Img_Dedust: dedust,

  // Messenger and chain services
  Img_Foundation: foundation,
  Img_Telegram: telegram,
  Img_Fragment: fragment,
  Img_Tonmobile: tonmobile,
  Img_Marketplace: marketplace,
  Img_Cashback: cashback,

  // Bots
  Img_CryptoBot: cryptoBot,
  Img_WalletBot: walletBot,
  Img_RocketBot: rocketBot,
  Img_TegroMoneyBot: tegroMoneyBot,
  Img_TegroTonBot: tegroTonBot,

  // Tokens
  Img_Usdt: usdt,
  Img_Usde: usde,
  Img_Usdy: usdy,
  Img_Xaut: xaut,

  // Projects and collections
  Img_TonTake: tonTake,
  Img_TonChuweeBoys: tonChuweeBoys,
  Img_TonDucks: tonDucks,
  Img_Company: company,
  Img_Web3Ton: web3Ton,

  // Staking pools and grouped wallets
  Img_Nominators: nominators,
  Img_Lockups1: lockups1,
  Img_Lockups2: lockups2,
  Img_Epn1: epn1,
  Img_Epn2: epn2,
  Img_Zadaduriz1: zadaduriz1,
  Img_Zadaduriz2: zadaduriz2,
  Img_Pool: pool,
  Img_Liquid: liquid,
  Img_Team1: team1,
  Img_Team2: team2,
  Img_Club1: club1,
  Img_Club2: club2,

  // The card service and the purchase partner
  Img_NuvelaAccounts: nuvela,
  Img_Neocrypto: neocrypto,
  Img_NeocryptoLogo: neocryptoLogo,
} as const;
