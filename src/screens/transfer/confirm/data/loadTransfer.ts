import { backoff } from '@/core/calls/backoff';
import { captureError, errorText, warn } from '@/core/log';
import { lastAddressForm } from '@/core/preferences/addressFormats';
import { type TextKey, t } from '@/i18n/t';
import type { Order, OrderMessage } from '@/navigation/params/transfer';
import type { ChainConfig } from '@/sync/chain/chainConfig';
import { tonClient } from '@/sync/chain/clients';
import { fetchRestriction } from '@/sync/config/serverConfig';
import type { GaslessConfig } from '@/sync/transfers/gasless';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import { type Address, parseAddress } from '@/ton/address';
import { commentBody } from '@/ton/comment';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import { buildTransfer, isTooLarge } from '../../data/buildTransfer';
import { isValidName, type NameLookup, walletOfName } from '../../data/domainNames';
import { estimateFees } from '../../data/estimateFees';
import { estimateGasless } from '../../data/estimateGasless';
import { fetchWalletState } from '../../data/fetchWalletState';
import type { LoadedOrderMessage, LoadedTransfer, TransferRequest, TransferTarget } from './loadedTransfer';
import { isExpired } from './objections';
import { readMessages } from './readMessages';
import { readTokenOrder } from './readTokenOrder';
import { hasCoinsFor, hasExtraCurrency, onlyGainsOf } from './summary';

export interface LoadOptions {
  config: ChainConfig;
  /** Given when the user wants to pay the fee in the token. */
  relay: GaslessConfig | null;
  bounceableFormat: boolean;
  signal: AbortSignal;
}

/** Why an order isn't shown. */
export class LoadRefusal {
  readonly title: string;
  readonly message?: string;

  constructor(
    title: TextKey,
    message?: TextKey,
    /** It is the relay that refuses: the order can do without. */
    readonly canPayInCoins = false,
  ) {
    this.title = t(title);
    this.message = message && t(message);
  }
}

export const invalidTransaction = (message: TextKey = 'transfer.error.invalidTransactionMessage') =>
  new LoadRefusal('transfer.error.invalidTransaction', message);
const invalidAddress = () => new LoadRefusal('transfer.error.invalidAddress', 'transfer.error.invalidAddressMessage');
const tooLarge = () => invalidTransaction('transfer.error.tooLarge');
const failure = () => new LoadRefusal('transfer.error.gaslessFailed', 'transfer.error.gaslessFailedMessage');

/** Reads all that the confirmation needs, at one block. Remote reads go on until they are answered or `signal` aborts. */
export async function loadTransfer(
  request: TransferRequest,
  options: LoadOptions,
): Promise<LoadedTransfer | LoadRefusal> {
  try {
    return await load(request, options);
  } catch (error) {
    if (error instanceof LoadRefusal) return error;
    if (!options.signal.aborted) captureError(error, 'loadTransfer');
    return failure();
  }
}

async function load(request: TransferRequest, options: LoadOptions): Promise<LoadedTransfer> {
  const { account, network, order } = request;
  const { config, bounceableFormat, signal } = options;
  const wallet = contractFromPublicKey(account.publicKey, account.version, network.isTestnet);
  const ordered = sendableMessages(request, wallet);
  const isSingle = ordered.length === 1;

  const client = tonClient(network);
  const { seqno: block, now } = await backoff('txLoad-blc', () => client.getNewestBlock(), { signal });
  if (isExpired(order.validUntil, now)) throw new LoadRefusal('products.transactionRequest.expired');

  const lastForm = (address: Address) => (isSingle ? lastAddressForm(address, network) : undefined);
  const [state, messages, isRestricted] = await Promise.all([
    backoff('txLoad-seqno', () => fetchWalletState(client, block, wallet.address), { signal }),
    readMessages(ordered, { ...config, owner: wallet.address, network, block, bounceableFormat, lastForm, signal }),
    fetchRestriction(),
  ]);

  // Tokens may have come there by the time this is signed, and would leave without having been named.
  const isEarly = (message: LoadedOrderMessage) => {
    const order = message.token ? null : readTokenOrder(message, network);
    return !!order && (order.kind === 'liquidWithdrawal' || !message.addr.active);
  };
  if (messages.some(isEarly)) {
    throw new LoadRefusal('transfer.notEnoughJettonsTitle', 'transfer.notEnoughJettonsMessage');
  }

  const { tokenMaster } = order;
  // What a time lock held is no token yet: the wallet that is asked for it still says whose it is.
  const isMeant = ({ token, addr }: LoadedOrderMessage) =>
    !tokenMaster || (token ?? addr.jetton)?.master.equals(tokenMaster);
  if (!messages.every(isMeant)) throw invalidTransaction();
  if (isSingle) {
    const { gains } = onlyGainsOf({ account, messages, state });
    await describeTarget(gains[0]!.target, order, { ...config, network, signal });
  }

  const draft = { wallet, messages };
  const build = request.build ?? ((state) => buildTransfer(draft, state));
  const built = build({ ...state, now });
  if (isTooLarge(built)) throw tooLarge();
  const fees = { type: 'ton', value: estimateFees(config, built, state, now) } as const;
  const transfer = { ...request, messages, draft, build, fees, config, isRestricted, state: { ...state, block, now } };
  return isSingle && account.version === WalletVersions.v5R1
    ? throughRelay(transfer, options, request.isExact)
    : transfer;
}

/** Adds what the order knows of its recipient. A name may have changed hands since it was typed. */
async function describeTarget(target: TransferTarget, { domain, isTestOnly }: Order, lookup: NameLookup) {
  target.isTestOnly ||= !!isTestOnly;
  if (!domain) return;
  const owner = isValidName(domain) ? await walletOfName(domain, lookup) : null;
  if (!owner?.equals(target.address)) throw new LoadRefusal('transfer.error.invalidDomain');
  target.domain = domain;
}

/** The order's messages with their bodies. Nobody is asked about an order that the wallet can't send at all. */
function sendableMessages(
  { order: { messages }, text, network }: TransferRequest,
  wallet: WalletContract,
): OrderMessage[] {
  const single = messages.length === 1 ? messages[0] : undefined;
  if (single && !parseAddress(single.target)) {
    throw invalidAddress();
  }
  // The whole balance would leave nothing for the others.
  if (!single && messages.some(({ amountAll }) => amountAll)) throw invalidTransaction();
  try {
    for (const message of messages) {
      const order = readTokenOrder(message, network);
      // No contract on the way passes one on.
      if (order && hasExtraCurrency(message)) throw invalidTransaction();
      // What a time lock held goes to whomever the order names, and no screen says who that is.
      const isRelease = order?.kind === 'usdeWithdrawal';
      if (isRelease && !order.responseDestination?.equals(wallet.address)) throw invalidTransaction();
    }
    const whole = single && !single.payload && text ? [{ ...single, payload: commentBody(text) }] : messages;
    buildTransfer({ wallet, messages: whole }, { seqno: 1 });
    return whole;
  } catch (error) {
    throw /too deep/.test(errorText(error)) ? tooLarge() : invalidTransaction();
  }
}

/** Of a relay that keeps silent. */
const LONGEST_ESTIMATE_MS = 10_000;

/** The same transfer with its fee paid in the token, if the relay takes that one. */
async function throughRelay(
  transfer: LoadedTransfer,
  { relay, signal }: LoadOptions,
  isExact?: boolean,
): Promise<LoadedTransfer> {
  const { draft, network, fees, state } = transfer;
  const message = transfer.messages[0]!;
  const { token, addr, stateInit } = message;
  const { gains } = onlyGainsOf(transfer);
  const relayAddress = relay && parseAddress(relay.relay_address);
  if (
    !token?.transfer ||
    // It passes on the tokens alone, and a contract that needs the coins would keep them without doing its work.
    gains.some(({ coins }) => coins) ||
    !relayAddress ||
    !relay.gas_jettons.some(({ master_id }) => parseAddress(master_id)?.equals(token.master))
  ) {
    return transfer;
  }

  const { wallet } = draft;
  const { master, balance } = token;
  const ofToken = { master, balance, jettonWallet: addr.address, transfer: token.transfer, stateInit };
  const request = { ...ofToken, wallet, network, relay: relayAddress, tonFees: fees.value };
  // A relay that can't be reached, or sends what must not be signed, is of no use now. Coins still are.
  const inTime = AbortSignal.any([signal, AbortSignal.timeout(LONGEST_ESTIMATE_MS)]);
  const offer = await estimateGasless(request, { signal: inTime }).catch((error) => {
    if (!signal.aborted) captureError(error, 'estimateGasless');
    return { ok: false, error: GaslessSendError.TryLater } as const;
  });
  if (!offer.ok) throw relayRefusal(offer.error, hasCoinsFor(transfer));
  // The rest would go to the relay. Only who sends all expects to send less.
  const mayBeLess = !isExact && token.amount === balance;
  if (offer.amount < token.amount && !mayBeLess) throw relayRefusal(GaslessSendError.NotEnough, hasCoinsFor(transfer));
  const relayed = { wallet, messages: offer.messages, viaRelay: true };
  const build: LoadedTransfer['build'] = (state) => buildTransfer(relayed, state);
  if (isTooLarge(build(state))) throw tooLarge();
  return {
    ...transfer,
    messages: [{ ...message, token: { ...token, amount: offer.amount } }],
    draft: relayed,
    build,
    fees: { type: 'gasless', value: offer.commission },
  };
}

function relayRefusal(error: string, hasCoins: boolean): LoadRefusal {
  const refusal = (title: TextKey, message: TextKey) => new LoadRefusal(title, message, hasCoins);
  if (error === GaslessSendError.NotEnough) {
    return refusal('transfer.error.gaslessNotEnoughFunds', 'transfer.error.gaslessNotEnoughFundsMessage');
  }
  if (error === GaslessSendError.TryLater) {
    return refusal('transfer.error.gaslessTryLater', 'transfer.error.gaslessTryLaterMessage');
  }
  warn(`Gasless estimate failed: ${error}`);
  return refusal('transfer.error.gaslessFailed', 'transfer.error.gaslessFailedEstimate');
}
