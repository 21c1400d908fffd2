import { scalePrice } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { Address } from '@/ton/address';
import { usePrice } from '../prices/prices';
import { getSpecialJetton } from './known';
import { type JettonMasterState, mapJettonToMasterState } from './masterState';
import { type JettonViewModel, useJetton } from './useJetton';

/** An owner's dollar jetton. What comes from the owner's list of jettons is absent while there is none. */
export interface SpecialJetton extends Partial<Omit<JettonViewModel, 'master' | 'description'>> {
  /** The balance with nine decimals. */
  nano: bigint;
  /** What the balance is worth in nanotons, at one US dollar for each. 0 while the price of TON isn't known. */
  toTon: bigint;
  masterContent?: JettonMasterState;
  master: Address;
  description: string;
}

/** Null without an owner. */
export function useSpecialJetton(owner: Address | null | undefined): SpecialJetton | null {
  const { isTestnet } = useNetwork();
  const [ton] = usePrice();
  const jetton = useJetton({ owner, master: getSpecialJetton(isTestnet) });
  return owner ? toSpecialJetton(jetton, ton.price.usd, isTestnet) : null;
}

/** `usd` is the price of one TON. */
function toSpecialJetton(jetton: JettonViewModel | null, usd: number, isTestnet: boolean): SpecialJetton {
  const { balance = 0n, decimals = 6 } = jetton ?? {};
  return {
    ...jetton,
    nano: (balance * 10n ** 9n) / 10n ** BigInt(decimals),
    toTon: dollarsToTon(balance, decimals, usd),
    masterContent: jetton ? mapJettonToMasterState(jetton, isTestnet) : undefined,
    master: Address.parse(getSpecialJetton(isTestnet)),
    description: 'Tether Token for Tether USD',
  };
}

const PRICE_DECIMALS = 18;

/** Nanotons that an amount of dollars buys, rounded once. 0 when the price isn't known. */
export function dollarsToTon(dollars: bigint, decimals: number, usd: number): bigint {
  const cost = scalePrice(usd, PRICE_DECIMALS) * 10n ** BigInt(decimals);
  return cost === 0n ? 0n : (dollars * 10n ** BigInt(9 + PRICE_DECIMALS) + cost / 2n) / cost;
}
