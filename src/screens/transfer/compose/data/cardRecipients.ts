/*
 * Turns records of the card service into recipients that can be paid directly, and searches them.
 * Each record first becomes a recipient with its chain, address and comment, or is dropped. Chain
 * and query are then matched against what is left, so the search sees the same name and address as
 * the result carries.
 */
import type { Network } from '@/core/network';
import type { Blockchain } from '@/navigation/params/transfer';
import { isSolanaAddress } from '@/solana/address';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { hasDirectSolanaDeposit, isOpenHere, isTonRecipient, TOP_UP_MEMO } from '@/sync/card/directDeposit';
import { wantedText } from '@/sync/parties/contactSearch';
import { getAccountName } from '@/ui/format/getAccountName';
import { mapNuvelaAccountTarget } from '../../data/nuvelaTargets';

/** An account of the card service, ready for the recipient field. */
export interface CardRecipient {
  account: GeneralNuvelaAccount;
  chain: Blockchain;
  name: string;
  /** The address to pay. */
  target: string;
  /** The comment that a transfer there carries. */
  memo?: string;
}

function recipientOf(account: GeneralNuvelaAccount, network: Network): CardRecipient | null {
  const { type, accountIndex, address, cryptoCurrency } = account;
  if (!address || type === 'vesting' || !isOpenHere(account, network)) return null;
  const name = getAccountName(type, accountIndex, account.name).trim();
  // Solana is tried first, and its address is passed on as it stands. A record that fails either
  // test here must still pass the one for TON below.
  if (hasDirectSolanaDeposit(account) && isSolanaAddress(address)) {
    const memo = cryptoCurrency?.ticker === 'USDC' ? TOP_UP_MEMO : undefined;
    return { account, chain: 'solana', name, target: address, memo };
  }
  if (!isTonRecipient(account, network)) return null;
  const ton = mapNuvelaAccountTarget(account);
  return { account, chain: 'ton', name, target: ton.address.toString({ testOnly: network.isTestnet }), memo: ton.memo };
}

/** The spending accounts whose name or address holds the query. Without `chain`, those of both. */
export function searchCardRecipients(
  accounts: readonly GeneralNuvelaAccount[],
  network: Network,
  query: string,
  chain?: Blockchain,
): CardRecipient[] {
  // Both sides are compared in lower case: `DOLL` finds Dollars. An empty query matches every
  // recipient and leaves the choice to the chain.
  const wanted = wantedText(query);
  return accounts
    .flatMap((account) => recipientOf(account, network) ?? [])
    .filter((one) => (!chain || one.chain === chain) && `${one.name} ${one.target}`.toLowerCase().includes(wanted));
}
