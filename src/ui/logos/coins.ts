import arbitrum from '../../../assets/coins/arbitrum.webp';
import avax from '../../../assets/coins/avax.webp';
import btc from '../../../assets/coins/btc.webp';
import darod from '../../../assets/coins/darod.webp';
import ethereum from '../../../assets/coins/ethereum.webp';
import near from '../../../assets/coins/near.webp';
import optimism from '../../../assets/coins/optimism.webp';
import polygon from '../../../assets/coins/polygon.webp';
import reza from '../../../assets/coins/reza.webp';
import savings from '../../../assets/coins/savings.webp';
import sol from '../../../assets/coins/sol.webp';
import staking from '../../../assets/coins/staking.webp';
import stellar from '../../../assets/coins/stellar.webp';
import tokens from '../../../assets/coins/tokens.webp';
import tron from '../../../assets/coins/tron.webp';
import tsusde from '../../../assets/coins/tsusde.webp';
import usdc from '../../../assets/coins/usdc.webp';
import usde from '../../../assets/coins/usde.webp';
import usdt from '../../../assets/coins/usdt.webp';
import usdy from '../../../assets/coins/usdy.webp';
import xaut from '../../../assets/coins/xaut.webp';

/** Round pictures of coins and tokens that the app knows by itself. */
export const coins = { reza, darod, usdt, usdc, usde, tsusde, usdy, xaut, btc, sol } as const;

/** By the names that the exchange gives to chains. */
export const chains = {
  ton: reza,
  solana: sol,
  bitcoin: btc,
  ethereum,
  polygon,
  tron,
  near,
  avax,
  arbitrum,
  optimism,
  stellar,
} as const;

/** Faces of the groups on the home screen. */
export const groups = { savings, staking, tokens } as const;
