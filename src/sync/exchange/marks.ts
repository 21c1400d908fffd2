import { atom } from 'jotai';
import { z } from 'zod';
import type { Network } from '@/core/network';
import { tolerantRecord } from '@/core/service/schemas';
import { deleteEntries, persistedAtom } from '@/core/stores/persistedAtom';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { chainNow } from '@/sync/blocks/chainClock';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import type { PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { pendingSolanaTransactionsState, pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import { parseAddress } from '@/ton/address';

/** The wallet that an action began with. */
export interface Owner extends Network {
  /** In the network's friendly form. */
  wallet: string;
  /** Absent for a hardware wallet. */
  solanaAddress?: string;
}

/** Earlier versions stored the first field alone. The others come when the order is listed again. */
const markSchema = z.object({
  isDepositFromQuillonDone: z.boolean(),
  /** Only this wallet's list, on this network, says when the order is gone. */
  wallet: z.string().default(''),
  isTestnet: z.boolean().default(false),
  /** A payment may go through after a restart, when no screen and no list is there to hear of it. */
  payinAddress: z.string().default(''),
  /** A relay may leave out an order that still waits. */
  expiresAt: z.string().default(''),
  /** Anybody can have orders made out to the wallet. This one is the user's own. */
  isMadeHere: z.boolean().default(false),
});
type Mark = z.infer<typeof markSchema>;
type Deposit = Pick<ChangellyTransaction, 'id' | 'payinAddress' | 'expiresAt'>;

const changellyEventsSchema = tolerantRecord(markSchema);
/** By the order's id: the deposits that the device waits for, or has paid. */
export type ChangellyEvents = z.infer<typeof changellyEventsSchema>;

export const changellyEventsAtom = persistedAtom(
  sharedStoragePersistence,
  'changellyEvents',
  changellyEventsSchema,
  {},
);

/** How long a mark outlives its order: the exchange may give that more time, and the history keeps the address in sight. */
const KEPT_MS = 365 * 86_400_000;

const changellyEvents = (): ChangellyEvents => rootStore().get(changellyEventsAtom);

function saveMarks(orders: readonly (readonly [order: Deposit, isPaid: boolean])[], owner: Owner): void {
  const { wallet, isTestnet } = owner;
  const known = changellyEvents();
  const marks = orders.map(([{ id, payinAddress, expiresAt }, isDepositFromQuillonDone]) => {
    const isMadeHere = known[id]?.isMadeHere ?? false;
    return [id, { isDepositFromQuillonDone, wallet, isTestnet, payinAddress, expiresAt, isMadeHere }] as const;
  });
  if (marks.length > 0) rootStore().set(changellyEventsAtom, { ...known, ...Object.fromEntries(marks) });
}

/** Beyond that, only an order that the user opens gets one: a list without an end would fill the device. */
const MOST_LISTED = 5000;

/**
 * From now on a transfer to an order's deposit address marks it as paid, and nobody is led there in another way. All are
 * stored at once: strangers can make thousands of orders for a wallet.
 */
export function expectDeposits(orders: readonly Deposit[], owner: Owner, mostMarks = MOST_LISTED): void {
  const known = new Map(Object.entries(changellyEvents()));
  const isNew = ({ id, payinAddress }: Deposit) => known.get(id)?.payinAddress !== payinAddress;
  // The exchange may name another address while a deposit to the first is on its way.
  const wasPaid = ({ id }: Deposit) => {
    const mark = known.get(id);
    return !!mark && rootStore().get(isPaidAtom({ ...mark, id }, mark));
  };
  const fitting = orders.filter(isNew).slice(0, Math.max(0, mostMarks - known.size));
  saveMarks(
    fitting.map((order) => [order, wasPaid(order)]),
    owner,
  );
}

export const expectDeposit = (order: Deposit, owner: Owner): void => expectDeposits([order], owner, Infinity);

/** The exchange may list a new order a moment late. */
const LISTED_WITHIN_MS = 600_000;

/** The user has just made the order, of which only the id may be known. It is looked for until it is listed. */
export function markAsMadeHere(id: string, { wallet, isTestnet }: Owner): void {
  const marks = changellyEvents();
  const expiresAt = new Date(chainNow() + LISTED_WITHIN_MS).toISOString();
  const unread = { isDepositFromQuillonDone: false, wallet, isTestnet, payinAddress: '', expiresAt };
  rootStore().set(changellyEventsAtom, { ...marks, [id]: { ...unread, ...marks[id], isMadeHere: true } });
}

export const markAsPaid = (order: Deposit, owner: Owner): void => saveMarks([[order, true]], owner);

function dropMarks(isGone: (mark: Mark, id: string) => boolean): void {
  const gone = Object.entries(changellyEvents()).filter(([id, mark]) => isGone(mark, id));
  deleteEntries(
    changellyEventsAtom,
    gone.map(([id]) => id),
  );
}

/** `ids` are all the orders that the wallet has. One that is missing keeps its mark for `KEPT_MS`. */
export const removeObsoleteEvents = (ids: readonly string[], { wallet, isTestnet }: Owner): void =>
  dropMarks((mark, id) => {
    const isKept = Date.parse(mark.expiresAt) + KEPT_MS > chainNow();
    return mark.wallet === wallet && mark.isTestnet === isTestnet && !isKept && !ids.includes(id);
  });

export const forgetMarks = (wallets: readonly string[]): void => dropMarks(({ wallet }) => wallets.includes(wallet));

const plainForm = (address: string) => parseAddress(address)?.toRawString() ?? address;

/** Whoever lists recipients asks for each of them, and strangers can have thousands of orders marked. */
const depositAddressesAtom = atom(
  (get) =>
    new Set(
      Object.values(get(changellyEventsAtom)).flatMap(({ payinAddress }) =>
        payinAddress ? plainForm(payinAddress) : [],
      ),
    ),
);

/** Whether an order gave this address for its deposit. What comes there once the order has ended is lost. */
export const isDepositAddress = (address: string): boolean =>
  rootStore().get(depositAddressesAtom).has(plainForm(address));

/** The recipients of the device's recent transfers, on both chains. */
const transfersAtom = atom((get) => [
  ...get(pendingTransactionsState.allAtom).flatMap(({ network, records }) =>
    records.map(({ status, address, body }) => {
      const to = body?.type === 'token' ? body.target : address;
      return { ...network, status, to: to?.toRawString() };
    }),
  ),
  ...get(pendingSolanaTransactionsState.allAtom).flatMap(({ network, records }) =>
    records.flatMap((record) =>
      record.type === 'tx' ? { ...network, status: record.status, to: record.tx.target } : [],
    ),
  ),
]);

const leadsTo =
  (payinAddress: string, { isTestnet }: Network, ...statuses: PendingTransactionStatus[]) =>
  (transfer: Network & { status: PendingTransactionStatus; to?: string }) =>
    transfer.isTestnet === isTestnet && statuses.includes(transfer.status) && transfer.to === plainForm(payinAddress);

/** A send screen has paid somebody. The user may have changed its recipient, and the order is still unpaid then. */
export function markIfDeposited(order: Deposit, owner: Owner): void {
  const transfers = rootStore().get(transfersAtom);
  if (transfers.some(leadsTo(order.payinAddress, owner, 'pending', 'sent'))) markAsPaid(order, owner);
}

/** Whether the order is marked as paid, or its deposit is on the way. */
export const isPaidAtom = ({ id, payinAddress }: Deposit, network: Network) =>
  atom(
    (get) =>
      get(changellyEventsAtom)[id]?.isDepositFromQuillonDone === true ||
      get(transfersAtom).some(leadsTo(payinAddress, network, 'pending', 'sent')),
  );

/** Marks each order whose deposit has gone through, for as long as this root lives. Gives the end of watching. */
export function watchDeposits(): () => void {
  const store = rootStore();
  const review = () => {
    for (const [id, mark] of Object.entries(changellyEvents())) {
      if (mark.isDepositFromQuillonDone) continue;
      if (store.get(transfersAtom).some(leadsTo(mark.payinAddress, mark, 'sent'))) markAsPaid({ id, ...mark }, mark);
    }
  };
  const ends = [store.sub(transfersAtom, review), store.sub(changellyEventsAtom, review)];
  review();
  return () => {
    for (const end of ends) end();
  };
}
