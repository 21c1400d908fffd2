import type { GaslessRelayMessage } from '@/sync/transfers/gaslessRelay';
import { Address } from '@/ton/address';
import { fromHex, toHex } from '@/ton/bytes';
import { Cell } from '@/ton/cell/Cell';
import { type JettonTransfer, jettonTransferBody, readJettonSpending } from '@/ton/contracts/jettonTransfer';
import type { DraftMessage } from './buildTransfer';

/** Nanotons that the relay may add for its commission's way. What its messages don't use goes to the relay. */
const MOST_ADDED = 50_000_000n;

interface Parties {
  relayerAddress: Address;
  /** Who gets the jettons. */
  targetAddress: Address;
  /** The user's jetton wallet. */
  walletAddress: Address;
}

const cellOf = (hex: string | null | undefined): Cell | null => (hex ? Cell.fromBoc(fromHex(hex)) : null);

export function wholeNumberOf(text: string): bigint {
  if (!/^\d+$/.test(text)) throw new Error('The relay named an amount that is none');
  return BigInt(text);
}

/** Null for a message that is no jetton transfer through this wallet. Raises for one that can't be read. */
function jettonTransferOf({ address, payload }: GaslessRelayMessage, wallet: Address): JettonTransfer | null {
  const body = Address.parse(address).equals(wallet) ? cellOf(payload) : null;
  const spending = body && readJettonSpending(body);
  return spending?.kind === 'transfer' ? spending : null;
}

/**
 * Gives the recipient back what was left out for the estimate, as far as the balance covers it beside the commission.
 * The same array when there is nothing to go by.
 */
export function updateTargetAmount(
  args: Parties & {
    messages: GaslessRelayMessage[];
    /** Of the user's jetton wallet. */
    balance: bigint;
    /** What the user asked for, and what the estimate was made with less. */
    amount: bigint;
    adjustEstimateAmount: bigint;
  },
): GaslessRelayMessage[] {
  const { messages, relayerAddress, targetAddress, walletAddress, balance } = args;
  let commission: JettonTransfer | undefined;
  let target: { transfer: JettonTransfer; message: GaslessRelayMessage } | undefined;
  for (const message of messages) {
    const transfer = jettonTransferOf(message, walletAddress);
    if (transfer?.destination.equals(relayerAddress)) commission = transfer;
    else if (transfer?.destination.equals(targetAddress)) target = { transfer, message };
  }
  if (!commission || !target) return messages;

  const relayed = target.transfer.amount;
  const wanted = args.amount - relayed === args.adjustEstimateAmount ? args.amount : relayed;
  if (balance < commission.amount) return messages;
  const missing = wanted + commission.amount - balance;
  const amount = missing > 0n ? wanted - missing : wanted;
  const payload = toHex(jettonTransferBody({ ...target.transfer, amount }).toBoc());
  return messages.map((message) => (message === target.message ? { ...message, payload } : message));
}

/**
 * The wallet signs what the relay writes, so it takes nothing but the payment that was asked for and the commission that
 * is shown. Raises for anything else. `amount` is what the recipient gets, `attached` the nanotons that the relay was shown.
 */
export function checkRelayMessages(
  messages: readonly GaslessRelayMessage[],
  expected: Parties & { amount: bigint; attached: bigint; forwardPayload: Cell | null; commission: bigint },
): { messages: DraftMessage[]; amount: bigint } {
  const [first, second] = messages.map((message) => jettonTransferOf(message, expected.walletAddress));
  if (messages.length !== 2 || !first || !second) throw new Error('The relay wants other than two jetton transfers');

  const paysRelay = ({ destination, amount }: JettonTransfer) =>
    destination.equals(expected.relayerAddress) && amount === expected.commission;
  const paysRecipient = ({ destination, amount, forwardPayload, forwardTonAmount }: JettonTransfer) =>
    destination.equals(expected.targetAddress) &&
    amount <= expected.amount &&
    // Without a nanoton to carry it, a memo never reaches the recipient.
    (expected.forwardPayload
      ? !!forwardPayload?.equals(expected.forwardPayload) && forwardTonAmount > 0n
      : forwardPayload === null);
  const payment =
    paysRecipient(first) && paysRelay(second) ? first : paysRelay(first) && paysRecipient(second) && second;
  if (!payment) throw new Error('The relay wants other payments than were asked for');

  const drafted = messages.map(({ address, amount, payload, stateInit }) => ({
    target: address,
    amount: wholeNumberOf(amount),
    amountAll: false,
    payload: cellOf(payload),
    stateInit: cellOf(stateInit),
    bounce: true,
  }));
  const attached = drafted.reduce((sum, { amount }) => sum + amount, 0n);
  if (attached > expected.attached + MOST_ADDED) throw new Error('The relay attaches too much');
  return { messages: drafted, amount: payment.amount };
}
