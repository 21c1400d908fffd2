import type { Network } from '@/core/network';
import { getSpecialJetton } from '@/sync/jettons/known';
import { type Operation, resolveOperation } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import { isCall } from '@/ton/comment';
import { parseBody } from '@/ton/messageBody';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { coinsText, type TokenAmount, unitsText } from '@/ui/format/amountTexts';
import type { LoadedOrderMessage, LoadedToken, LoadedTransfer, TransferTarget } from './loadedTransfer';

/** More nanotons than a token transfer needs on its way. */
const USUAL_GAS = 200_000_000n;

export const isUnusualGas = (nanotons: bigint): boolean => nanotons > USUAL_GAS;

/** Base units of the dollar jetton, the only one whose worth no server has to tell. Relays take a few cents. */
const USUAL_COMMISSION = 1_000_000n;

export const isUnusualCommission = (commission: bigint, { master }: TokenAmount, { isTestnet }: Network): boolean =>
  commission > USUAL_COMMISSION && master.toString({ testOnly: isTestnet }) === getSpecialJetton(isTestnet);

/**
 * Who gets what the message carries: for tokens their recipient, not the jetton wallet. Nobody gets what is burnt: then it is
 * the jetton wallet. An NFT has no master that vouches for it, and may keep the coins: `otherParty` is its new owner.
 */
export const shownTarget = ({ token, addr, beneficiary }: LoadedOrderMessage): TransferTarget =>
  beneficiary || (!token?.isNft && token?.recipient) || addr;

/** Who else gets something, and what. */
export function otherParty(token: LoadedToken | null, coins: bigint): { target: TransferTarget; gets: string } | null {
  if (token?.isNft && token.recipient) return { target: token.recipient, gets: unitsText(token.amount, token.content) };
  return token?.coinsTarget ? { target: token.coinsTarget, gets: coinsText(coins) } : null;
}

/** Everybody whom the confirmation shows to get something. Nobody whom a web app has chosen: the user needn't know them. */
export const recipientsOf = ({ order, messages }: Pick<LoadedTransfer, 'order' | 'messages'>): Address[] =>
  (order.app ? [] : messages).flatMap((message) =>
    [shownTarget(message), otherParty(message.token, 0n)?.target].flatMap((target) => target?.address ?? []),
  );

/** How the nanotons of a message divide: others get the `coins`, and its token needs the `gas` on its way. */
export function divided(amount: bigint, token: LoadedToken | null): { coins: bigint; gas: bigint } {
  const gas = token?.gas ?? 0n;
  return { coins: amount - gas, gas };
}

/** Whether the wallet could send its one message without a relay. */
export const hasCoinsFor = ({ state, messages }: LoadedTransfer): boolean => state.balance > messages[0]!.amount;

/** 0 for a jetton that nobody describes: its base units are shown. */
export const decimalsOf = ({ content }: TokenAmount): number => (content ? (content.decimals ?? 9) : 0);

export function operationOf({ addr, amount, payload, token }: LoadedOrderMessage, { isTestnet }: Network): Operation {
  const body = payload && parseBody(payload);
  const operation = resolveOperation({ account: addr.address, amount, body }, isTestnet);
  return token && !token.recipient ? { ...operation, op: { res: 'known.burn' } } : operation;
}

/** Whether the recipient gets more to act on than a comment, be that understood here or not. */
export function callsContract({ payload, token }: LoadedOrderMessage): boolean {
  const body = token?.transfer ? token.transfer.forwardPayload : payload;
  return !!body && isCall(body);
}

export interface Totals {
  /** Nanotons of all messages. */
  amount: bigint;
  /** One for each jetton and one for all NFTs, in the order in which they first occur. */
  tokens: (TokenAmount & Pick<LoadedToken, 'balance' | 'isNft'>)[];
  extraCurrency: ExtraCurrency;
  /** The part of `amount` that tokens need on their way. */
  gas: { total: bigint; unusual: boolean };
}

export function totalsOf(messages: readonly LoadedOrderMessage[]): Totals {
  const totals: Totals = { amount: 0n, tokens: [], extraCurrency: {}, gas: { total: 0n, unusual: false } };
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
    totals.gas = { total: totals.gas.total + token.gas, unusual: totals.gas.unusual || isUnusualGas(token.gas) };
  }
  return totals;
}
