import { abs } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { useSpamMinAmount } from '@/core/preferences/spam';
import { addressKey } from '@/sync/cache/addressKey';
import { useServerConfig } from '@/sync/config/serverConfig';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { type KnownWallets, useKnownWallets } from '@/sync/parties/knownWallets';
import { useTrustedAddresses } from '@/sync/parties/useFamiliarAddresses';
import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
import { matchesWeightedKeywords } from './spamKeywords';

export interface SpamCheckContext {
  knownWallets: KnownWallets;
  /** What `useTrustedAddresses` gives: they may write what they like. */
  trusted: ReadonlySet<string>;
  isDenyAddress: (address: string) => boolean;
  /** The server's list, in the network's friendly form. */
  spamWallets: readonly string[];
  /** Nanotons. */
  spamMinAmount: bigint;
  isTestnet: boolean;
}

export function useSpamCheckContext(): SpamCheckContext {
  const { isTestnet } = useNetwork();
  const [spamMinAmount] = useSpamMinAmount();
  const { isDenyAddress } = useAddressBookContext();
  const spamWallets = useServerConfig().data?.wallets.spam ?? [];
  const [knownWallets, trusted] = [useKnownWallets(isTestnet), useTrustedAddresses()];
  return { knownWallets, trusted, isDenyAddress, spamWallets, spamMinAmount, isTestnet };
}

/** What the lists say of a sender. Undefined for a stranger, and for whoever a stranger's tokens name: judge what came. */
function verdictOn(sender: string, isClaimed: boolean, context: SpamCheckContext): boolean | undefined {
  const key = addressKey(sender, context);
  if (context.isDenyAddress(key) || context.spamWallets.includes(key)) return true;
  return !isClaimed && (context.knownWallets.has(key) || context.trusted.has(key)) ? false : undefined;
}

/** Judges the party that the row shows: a forged notice of tokens may name anybody as their sender. */
export function isTxSPAM(
  { base, counterparty, isClaimed, isImpostor, isOutgoing }: TonTransaction,
  context: SpamCheckContext,
): boolean {
  const { parsed, operation } = base;
  if (isOutgoing || context.isTestnet) return false;
  const verdict = verdictOn(counterparty, isClaimed, context);
  if (verdict !== undefined || isImpostor) return verdict ?? true;
  if (parsed.body?.type === 'comment') {
    return matchesWeightedKeywords(operation.comment) || abs(parsed.amount) < context.spamMinAmount;
  }
  return !!parsed.body && operation.items[0]?.kind === 'token' && matchesWeightedKeywords(operation.comment);
}

interface JettonSpamContext extends SpamCheckContext {
  own: Address;
  /** Whether the jetton is. */
  isVerified: boolean;
}

export function isJettonTxSPAM(transfer: JettonTransfer, context: JettonSpamContext): boolean {
  if (context.isTestnet || addressKey(transfer.source, context) === addressKey(context.own, context)) return false;
  return (
    verdictOn(transfer.source, !context.isVerified, context) ??
    (transfer.isImpostor || matchesWeightedKeywords(parseForwardPayloadComment(transfer.forward_payload)))
  );
}

/** Null unless the payload, a bag of cells in Base64, is a comment. */
export function parseForwardPayloadComment(payload: string | null | undefined): string | null {
  try {
    return (payload && readComment(Cell.fromBase64(payload))) || null;
  } catch {
    return null;
  }
}
