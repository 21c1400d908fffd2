import { useQuery } from '@tanstack/react-query';
import { scalePrice } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { Address } from '@/ton/address';
import { usePrice } from '../prices/prices';
import { hintsFullQuery } from './hints';
import { getSpecialJetton } from './known';
import { type JettonMasterState, mapJettonToMasterState } from './masterState';
import { type JettonViewModel, useJetton } from './useJetton';

/**
 * An owner's dollar jetton. What comes from the owner's list of jettons is absent while there is none; amounts are 0
 * once it is known that there is none.
 */
export interface SpecialJetton extends Partial<Omit<JettonViewModel, 'master' | 'description'>> {
  /** The balance with nine decimals. */
  nano?: bigint;
  /** What the balance is worth in nanotons, at one US dollar for each. It needs the price of TON too. */
  toTon?: bigint;
  masterContent?: JettonMasterState;
  master: Address;
  description: string;
}

/** Null without an owner. */
export function useSpecialJetton(owner: Address | null | undefined): SpecialJetton | null {
  const network = useNetwork();
  const [ton] = usePrice();
  const master = getSpecialJetton(network.isTestnet);
  const jetton = useJetton({ owner, master });
  const { data: hasNone = false } = useQuery({
    ...hintsFullQuery(owner ?? '', network),
    select: ({ addressesIndex }) => !Object.hasOwn(addressesIndex, master),
  });
  return owner ? toSpecialJetton(jetton, hasNone, ton.price.usd, network.isTestnet) : null;
}

/** `usd` is the price of one TON. */
function toSpecialJetton(
  jetton: JettonViewModel | null,
  hasNone: boolean,
  usd: number,
  isTestnet: boolean,
): SpecialJetton {
  const balance = hasNone ? 0n : jetton?.balance;
  const decimals = jetton?.decimals ?? 6;
  return {
    ...jetton,
    balance,
    nano: balance && (balance * 10n ** 9n) / 10n ** BigInt(decimals),
    toTon: dollarsToTon(balance, decimals, usd),
    masterContent: jetton ? mapJettonToMasterState(jetton, isTestnet) : undefined,
    master: Address.parse(getSpecialJetton(isTestnet)),
    description: 'Tether Token for Tether USD',
  };
}

const PRICE_DECIMALS = 18;

/** Nanotons that an amount of dollars buys, rounded once. Undefined while the amount or the price isn't known. */
export function dollarsToTon(dollars: bigint | undefined, decimals: number, usd: number): bigint | undefined {
  const cost = scalePrice(usd, PRICE_DECIMALS) * 10n ** BigInt(decimals);
  if (dollars === undefined || cost === 0n) return undefined;
  return (dollars * 10n ** BigInt(9 + PRICE_DECIMALS) + cost / 2n) / cost;
}
