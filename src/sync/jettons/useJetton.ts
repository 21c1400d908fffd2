import { useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import { type Address, parseAddress } from '@/ton/address';
import { findHint, hintsFullQuery, type JettonChoice } from './hints';
import { heldAmount, type JettonFull } from './hintsFull';
import { withPlainDollar } from './known';

/** A jetton in somebody's hands, as its screens show it. */
export interface JettonViewModel {
  /** In base units. Undefined while it isn't known. */
  balance: bigint | undefined;
  /** The owner's jetton wallet. */
  wallet: Address;
  master: Address;
  name: string;
  symbol: string;
  description: string;
  decimals: number;
  icon: string | null;
  disabled: boolean;
  assets: null;
  pool?: undefined;
  /** Of one whole jetton, by currency code. */
  prices?: Record<string, number>;
}

/** Null while it isn't known that the owner holds such a jetton. */
export function useJetton({
  owner,
  master,
  wallet,
}: JettonChoice & { owner: Address | string | null | undefined }): JettonViewModel | null {
  const network = useNetwork();
  const { data } = useQuery({
    ...hintsFullQuery(owner ?? '', network),
    select: (hints) => findHint(hints, { master, wallet }, network),
  });
  return data ? toViewModel(data, network) : null;
}

function toViewModel({ balance, price, walletAddress, jetton }: JettonFull, network: Network): JettonViewModel | null {
  const wallet = parseAddress(walletAddress.address);
  const master = parseAddress(jetton.address);
  if (!wallet || !master) return null;
  const { name, symbol, decimals, image } = withPlainDollar(jetton, network);
  return {
    balance: heldAmount(balance),
    wallet,
    master,
    name,
    symbol,
    description: '',
    decimals,
    icon: image || null,
    disabled: false,
    assets: null,
    prices: price?.prices,
  };
}
