import type { Network } from '@/core/network';
import type { OrderApp, OrderMessage } from '@/navigation/params/transfer';
import { addressKey } from '@/sync/cache/addressKey';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { getSpecialJetton } from '@/sync/jettons/known';
import { type Operation, resolveOperation } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import { isCall, readComment } from '@/ton/comment';
import { NEGLIGIBLE, shareOut, USUAL_GAS } from '@/ton/contracts/jettonTransfer';
import { parseBody } from '@/ton/messageBody';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import type { TokenAmount } from '@/ui/format/amountTexts';
import { nuvelaOpOf } from '@/ui/transfer/nuvelaOp';
import type { Gain, LoadedOrderMessage, LoadedToken, LoadedTransfer } from './loadedTransfer';

export const isUnusualGas = (nanotons: bigint): boolean => nanotons > USUAL_GAS;

/** Base units of the dollar jetton, the only one whose worth no server has to tell. Relays take a few cents. */
const USUAL_COMMISSION = 1_000_000n;

export const isUnusualCommission = (commission: bigint, { master }: TokenAmount, { isTestnet }: Network): boolean =>
  commission > USUAL_COMMISSION && master.toString({ testOnly: isTestnet }) === getSpecialJetton(isTestnet);

interface PaidTransfer extends Pick<LoadedTransfer, 'account' | 'messages'> {
  state: Pick<LoadedTransfer['state'], 'balance'>;
}

/** What becomes of a message's coins. The first to gain gets its tokens, too. */
export interface Shares {
  gains: Gain[];
  /** Nanotons that pay for the way, come back, or are small change. */
  gas: bigint;
}

/** Who gets what, for each message. `balance` is the wallet's as it is shown: an order for all of it follows that. */
export function gainsOf({ account, messages, state }: PaidTransfer, balance = state.balance): Shares[] {
  const paid = messages.map(({ parties, amount, amountAll }) => ({
    ...parties,
    coins: amountAll ? balance : amount,
    payer: account.address,
  }));
  return shareOut(paid).map(({ gains: [first, ...others], gas }, index) => {
    const { token, extraCurrency } = messages[index]!;
    const body = bodyFor(messages[index]!);
    const comment = (body && readComment(body)) || undefined;
    return { gains: [{ ...first!, token: token ?? undefined, extraCurrency, comment }, ...others], gas };
  });
}

/** The same for an order of one message. */
export const onlyGainsOf = (transfer: PaidTransfer, balance?: bigint): Shares => gainsOf(transfer, balance)[0]!;

/**
 * Whether it can be confirmed only once the last receiver was in sight. A web app can also write so much above what it takes
 * that this lies further down.
 */
export const hasToBeRead = (transfer: LoadedTransfer, balance: bigint): boolean =>
  !!transfer.order.app || gainsOf(transfer, balance).flatMap(({ gains }) => gains).length > 1;

/** Of all messages together. */
export const gasOf = (shares: readonly Shares[]): { total: bigint; unusual: boolean } => ({
  total: shares.reduce((sum, { gas }) => sum + gas, 0n),
  unusual: shares.some(({ gas }) => isUnusualGas(gas)),
});

/**
 * Everybody whom the confirmation shows to get something, but for those whom it calls impostors: who pays one all the same is
 * warned again the next time. Nobody whom a web app has chosen: the user needn't know them.
 */
export function recipientsOf(
  transfer: PaidTransfer & Pick<LoadedTransfer, 'order' | 'network'>,
  isImpostor: (key: string) => boolean,
): Address[] {
  if (transfer.order.app) return [];
  const shown = gainsOf(transfer).flatMap(({ gains }) => gains.map(({ target }) => target.address));
  return shown.filter((address) => !isImpostor(addressKey(address, transfer.network)));
}

/** Whether the wallet could send its one message without a relay. */
export const hasCoinsFor = ({ state, messages }: LoadedTransfer): boolean => state.balance > messages[0]!.amount;

/** 0 for a jetton that nobody describes: its base units are shown. */
export const decimalsOf = ({ content }: TokenAmount): number => (content ? (content.decimals ?? 9) : 0);

/** What a pending record keeps of a jetton or an NFT. */
export const jettonOf = (token: TokenAmount) => ({
  master: token.master,
  symbol: token.content?.symbol ?? '',
  decimals: decimalsOf(token),
});

/** Nobody gets the tokens. */
export const isBurn = ({ asks }: LoadedOrderMessage['parties']): boolean => asks?.recipient === null;

export function operationOf({ addr, amount, payload, parties }: LoadedOrderMessage, { isTestnet }: Network): Operation {
  const body = payload && parseBody(payload);
  const operation = resolveOperation({ account: addr.address, amount, body }, isTestnet);
  return isBurn(parties) ? { ...operation, op: { res: 'known.burn' } } : operation;
}

/** What reaches the recipient. */
const bodyFor = ({ payload, token }: LoadedOrderMessage) => (token?.transfer ? token.transfer.forwardPayload : payload);

/** Whether the recipient gets more to act on than a comment, be that understood here or not. */
export function callsContract(message: LoadedOrderMessage): boolean {
  const body = bodyFor(message);
  return !!body && isCall(body);
}

/** Whether the send screen can repeat a transfer of tokens: it adds a comment at most, and coins for nobody. */
export function isPlainTransfer(message: LoadedOrderMessage, { gains }: Shares): boolean {
  const transfer = message.token?.transfer;
  if (!transfer || callsContract(message)) return false;
  // An unverified token may pass them on, too, though nobody is shown to gain them.
  return transfer.forwardTonAmount <= NEGLIGIBLE && gains.every(({ coins }) => !coins);
}

/** Whether a page of the card service asks. */
export const isCardService = (app: OrderApp | undefined, { isTestnet }: Network): boolean =>
  app?.domain === new URL(nuvelaUrl(isTestnet)).host;

/** Whether a message asks one of the user's `accounts` at the card service for something that the app can't read. */
export const callsCardAccount = (
  message: LoadedOrderMessage,
  accounts: Pick<ReadonlySet<string>, 'has'>,
  network: Network,
): boolean =>
  callsContract(message) &&
  accounts.has(message.addr.address.toString({ testOnly: network.isTestnet })) &&
  !nuvelaOpOf(operationOf(message, network).op);

export const hasExtraCurrency = ({ extraCurrency = {} }: Pick<OrderMessage, 'extraCurrency'>): boolean =>
  Object.values(extraCurrency).some(Boolean);

export interface Totals {
  /** Nanotons of all messages. */
  amount: bigint;
  /** One for each jetton and one for all NFTs, in the order in which they first occur. */
  tokens: (TokenAmount & Pick<LoadedToken, 'balance' | 'isNft'>)[];
  extraCurrency: ExtraCurrency;
}

export function totalsOf(messages: readonly LoadedOrderMessage[]): Totals {
  const totals: Totals = { amount: 0n, tokens: [], extraCurrency: {} };
  for (const { amount, token, extraCurrency = {} } of messages) {
    totals.amount += amount;
    for (const [id, value] of Object.entries(extraCurrency)) {
      totals.extraCurrency[Number(id)] = (totals.extraCurrency[Number(id)] ?? 0n) + value;
    }
    if (!token) continue;
    const sum = totals.tokens.find(({ master, isNft }) => (isNft ? token.isNft : master.equals(token.master)));
    if (sum) sum.amount += token.amount;
    else totals.tokens.push({ ...token });
    if (sum?.isNft) sum.balance += token.balance;
  }
  return totals;
}
