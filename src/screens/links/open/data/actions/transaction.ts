import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { createBackoffFailable, realClock } from '@/core/calls/backoff';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import type { Network } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import { isOwnerInUse, type LinkContext, refuseLink, screenOnTop, withLoader } from '@/navigation/links/linkContext';
import { currentAccounts, switchWallet } from '@/sync/accounts/namedWallet';
import { addressKey } from '@/sync/cache/addressKey';
import { entriesOf } from '@/sync/cache/pagedQuery';
import { queryClient } from '@/sync/cache/queryClient';
import { refreshInUse } from '@/sync/cache/refreshInUse';
import { type FeedEntry, tonHistoryQuery } from '@/sync/history/feeds';
import { formatTransaction } from '@/sync/history/formatTransactions';
import {
  type StoredTransaction,
  storedTransactionSchema,
  type TransactionId,
  transactionIdSchema,
} from '@/sync/history/transactionRecords';
import { parseAddress } from '@/ton/address';

/** Between the switch of wallets and the new home screen. */
const SWITCH_MS = 1000;

/** Opens the preview of a transaction of one of the user's wallets. The server hears of no other. */
export async function resolveAndNavigateToTransaction(link: ResolvedUrl<'tx'>, context: LinkContext): Promise<void> {
  const address = parseAddress(link.address);
  const id = transactionIdSchema.safeParse(link).data;
  const account = address && currentAccounts().addresses.find((own) => own.address.equals(address));
  if (!account || !id) return refuseLink(context);
  await withLoader(context, () => openTransaction(account, id, context));
}

async function openTransaction(account: WalletAccount, id: TransactionId, context: LinkContext): Promise<void> {
  const { navigation, network } = context;
  const screen = screenOnTop(navigation);
  const owner = addressKey(account.address, network);
  const base = await findTransaction(owner, id, network);
  if (!base) return refuseLink(context);
  if (!isOwnerInUse(context)) return;
  // The preview reads the wallet's tokens itself.
  const transaction = formatTransaction(base, { owner, network, jettons: {}, relay: null });
  const isSelected = () => isOwnerInUse({ ...context, owner: account.address, isLedger: false });
  if (isSelected()) return navigation.navigateTonTransaction(transaction);

  // Going home closes every screen: not what the user has begun meanwhile, and never from behind the lock.
  const isUndisturbed = () => screenOnTop(navigation) === screen;
  if (!isUndisturbed() || !switchWallet(account, network)) return;
  // A hardware wallet's home must not stay within reach once a software wallet is in use.
  if (!context.isLedger) await realClock.wait(SWITCH_MS);
  if (isUndisturbed() && isSelected()) navigation.navigateAndReplaceHome({ navigateTo: { type: 'tx', transaction } });
}

const retry = createBackoffFailable({ maxDelay: 5000, maxFailureCount: 3 });

async function findTransaction(owner: string, id: TransactionId, network: Network): Promise<StoredTransaction | null> {
  const isWanted = ({ lt, hash }: TransactionId) => lt === id.lt && hash === id.hash;
  const { queryKey } = tonHistoryQuery(owner, network);
  const inHistory = () =>
    entriesOf<FeedEntry>(queryClient.getQueryData(queryKey))
      .filter((entry) => entry.type === 'ton')
      .find(isWanted)?.data;

  if (!inHistory()) await refreshInUse(null, [queryKey]);
  const known = inHistory();
  if (known) return known;
  const [first] = await retry('tx', () => fetchAccountTransactions(owner, id));
  const answered = first === undefined ? null : storedTransactionSchema.parse(first);
  return answered && isWanted(answered) ? answered : null;
}

const answerSchema = z.object({ transactions: z.array(z.unknown()) });

/** The transactions of an account from this one on, unchecked. */
async function fetchAccountTransactions(address: string, id: TransactionId): Promise<unknown[]> {
  return (await postToService(`/transactions/${address}`, id, answerSchema, { needsStatus200: true })).transactions;
}
