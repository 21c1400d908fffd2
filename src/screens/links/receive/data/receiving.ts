import { SOLANA_SCHEME } from '@/core/links/linkForms';
import type { Network } from '@/core/network';
import type { DepositAccount } from '@/navigation/params/card';
import type { ReceiveParams } from '@/navigation/params/links';
import { TOP_UP_MEMO } from '@/sync/card/directDeposit';
import { type Address, parseAddress, parseFriendlyAddress } from '@/ton/address';
import { addressShareLink } from '../../../history/data/shareLinks';

/** Where money is to go. */
export interface Receiving {
  chain: 'ton' | 'solana';
  /** The one text that is shown, copied, and stands in the link. */
  address: string;
  link: string;
  /** On TON. */
  owner?: Address;
  master?: Address;
  /** Of the card service. It takes one asset alone. */
  cardAccount?: DepositAccount;
  /** What a transfer must carry. */
  comment?: string;
}

export interface OwnWallet {
  address: Address;
  isBounceable: boolean;
}

/** `own` stands in for an `addr` that is absent or can't be read. Null when there is nothing to show. */
export function receivingOnTon(
  { addr, asset }: ReceiveParams,
  own: OwnWallet | null,
  network: Network,
): Receiving | null {
  const wallet = parseFriendlyAddress(addr ?? '') ?? own;
  if (!wallet) return null;
  if (asset?.nuvela) return receivingOnCard(asset.address, asset.nuvela, wallet.address, network);
  const testOnly = network.isTestnet;
  const address = wallet.address.toString({ testOnly, bounceable: wallet.isBounceable });
  const master = parseAddress(asset?.address ?? '') ?? undefined;
  const link = addressShareLink(address, network) + (master ? `?jetton=${master.toString({ testOnly })}` : '');
  return { chain: 'ton', address, link, owner: wallet.address, master };
}

function receivingOnCard(
  text: string,
  cardAccount: DepositAccount,
  owner: Address,
  network: Network,
): Receiving | null {
  const address = parseAddress(text)?.toString({ testOnly: network.isTestnet });
  if (!address) return null;
  const token = cardAccount.cryptoCurrency?.tokenContract;
  const comment = token ? undefined : TOP_UP_MEMO;
  const link = `${addressShareLink(address, network)}?${token ? 'jetton' : 'text'}=${encodeURIComponent(token || TOP_UP_MEMO)}`;
  return { chain: 'ton', address, link, owner, master: parseAddress(token ?? '') ?? undefined, cardAccount, comment };
}

export const receivingOnSolana = (addr: string | undefined): Receiving | null =>
  addr ? { chain: 'solana', address: addr, link: `${SOLANA_SCHEME}:${addr}` } : null;
