import { useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import { type Address, parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { findHint, hintsFullQuery, type JettonChoice } from './hints';
import { heldAmount, type JettonFull } from './hintsFull';
import { jettonWalletQuery } from './jettonWallet';
import { savingsTokens, withPlainDollar } from './known';
import { jettonWalletAddressQuery } from './walletAddress';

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
  const { data, failureCount } = useQuery({
    ...hintsFullQuery(owner ?? '', network),
    select: (hints) => findHint(hints, { master, wallet }, network),
  });
  const isListDown = data === undefined && failureCount > 0;
  const onChain = useSavingsOnChain(isListDown ? owner : null, master);
  return data ? toViewModel(data, network) : onChain;
}

/** A token in which the app holds savings: the chain tells all of it that the app doesn't know itself. */
function useSavingsOnChain(owner: JettonChoice['master'], master: JettonChoice['master']): JettonViewModel | null {
  const network = useNetwork();
  const key = addressKey(master ?? '', network);
  const words = savingsTokens(network.isTestnet).get(key);
  const { data: address } = useQuery(jettonWalletAddressQuery(words ? key : '', owner ?? '', network));
  const { data: state } = useQuery(jettonWalletQuery(address ?? '', network));
  const [wallet, ofMaster] = [parseAddress(address ?? ''), parseAddress(key)];
  if (!words || !wallet || !ofMaster || state === undefined) return null;
  return {
    ...words,
    // Without a contract there is nothing yet.
    balance: BigInt(state?.balance ?? 0),
    wallet,
    master: ofMaster,
    name: words.symbol,
    description: '',
    icon: null,
    disabled: false,
    assets: null,
  };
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
