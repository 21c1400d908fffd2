import { createBackoffFailable } from '@/core/calls/backoff';
import { buildTransfer, type DraftMessage, transferTimeout } from '@/screens/transfer/data/buildTransfer';
import { estimateGasless } from '@/screens/transfer/data/estimateGasless';
import { SigningRefused, type TonTransferNews } from '@/sync/transfers/createOpenTransfers';
import { pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import { readStoredWallets } from '@/sync/transfers/storedTransfers';
import type { Address } from '@/ton/address';
import { equalBytes } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody, readComment } from '@/ton/comment';
import { jettonTransferBody, loadForwardPayload } from '@/ton/contracts/jettonTransfer';
import type { FinalOutcome } from '@/ton/postTransfer';
import { internal } from '@/ton/tlb/message';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Person, sendFrom } from '../../localnet/people';
import { relayAddress } from '../../localnet/services/gasless';
import { NotAccepted } from '../../localnet/ton/chain';
import { dollarMaster } from '../../localnet/ton/genesis';
import { walletOf } from '../../localnet/ton/jettons';
import { pay } from '../../localnet/ton/treasury';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from './paymentRig';
import { seededRandom } from './seededRandom';

const WEALTH = 10n ** 13n;
const master = dollarMaster.mainnet;
const TRANSFER_NOTIFICATION = 0x7362d09c;
const SEND_PATHS = ['/send', '/gasless/mainnet/send'] as const;
const READ_PATHS = ['/block/', '/block/latest', '/account/'];

type Kind = 'plain' | 'token' | 'gasless' | 'batch' | 'tooMuch' | 'batchTooMuch';

/** One of a payment's transfers, as the user means it. */
interface Part {
  to: Address;
  amount: bigint;
  isToken: boolean;
}

interface Payment {
  name: string;
  from: Person;
  kind: Kind;
  parts: Part[];
  /** Seconds, where the order has a time of its own. */
  validFor?: number;
  faults: Fault[];
  attempts: Attempt[];
}

/** One signing. Each has a comment of its own, so that the ledger tells which one paid. */
interface Attempt {
  name: string;
  from: Address;
  body: Cell;
  hash: Uint8Array;
  wasUnknown: boolean;
  hasLapsed: boolean;
  /** Every final outcome that the user was told. */
  told: FinalOutcome[];
  /** Lets the user go on. */
  wake(): void;
}

const FAULTS = [
  'lostAnswer',
  'refusal',
  'serverError',
  'nothingDone',
  'late',
  'afterExpiry',
  'failingReads',
  'laggingNode',
  'silentStream',
  'stalledChain',
  'incoming',
  'copiedBody',
  'otherDevice',
  'restart',
] as const;
type Fault = (typeof FAULTS)[number];

export interface Report {
  /** How often each outcome, reason and refusal came. */
  counts: Record<string, number>;
  /** Where the user was told something else than the ledger shows. */
  wrong: string[];
  /** Requests that handed a message in. */
  posts: number;
  /** Transfers that were signed and posted. */
  signed: number;
}

/** Makes payments as a user would, each under a mix of faults that follows from the seed, and judges by the ledger. */
export async function payUnderFaults({
  seed,
  count,
  faultRate = 0.13,
}: {
  seed: number;
  count: number;
  /** How likely each kind of fault is to meet a payment. */
  faultRate?: number;
}): Promise<Report> {
  const rig = await openPaymentRig(seededRandom(seed + 1));
  try {
    const play = new Play(rig, seededRandom(seed), faultRate);
    await play.all(count);
    const requests = await rig.control.requests();
    const posts = SEND_PATHS.reduce((sum, path) => sum + (requests[path] ?? 0), 0);
    const signed = play.payments.flatMap(({ attempts }) => attempts).length;
    return {
      counts: play.counts,
      wrong: [...play.wrong, ...judge(rig, play.payments, play.recipients)],
      posts,
      signed,
    };
  } finally {
    await rig.close();
  }
}

class Play {
  readonly payments: Payment[] = [];
  readonly counts: Record<string, number> = {};
  readonly wrong: string[] = [];
  readonly recipients = ['a', 'b', 'c'].map((name) => personOf(name, WalletVersions.v4R2).wallet.address);
  private readonly senders: Person[] = [];
  private readonly attempts: Attempt[] = [];
  /** Aborts when the app's process ends. */
  private process = new AbortController();

  constructor(
    private readonly rig: PaymentRig,
    private readonly random: () => number,
    private readonly faultRate: number,
  ) {}

  async all(count: number): Promise<void> {
    const { rig } = this;
    this.listen();
    await rig.control.relay({ cooldown: 20 });
    for (const address of this.recipients) pay(rig.chain, { to: address, value: WEALTH });

    while (this.payments.length < count) {
      const isFirst = this.senders.length < 2 || this.random() < 0.1;
      const from = isFirst ? await this.newSender() : this.oneOf(this.senders);
      const faults = FAULTS.filter(() => this.random() < this.faultRate);
      const round = [this.newPayment(from, faults, isFirst)];
      // A first transfer never expires. Some are so late that the user is told to send them again.
      if (isFirst && this.random() < 2 * this.faultRate) {
        Object.assign(round[0]!, { faults: [...faults, 'afterExpiry'], validFor: undefined });
      }
      // Another screen, or a web app, pays from the same wallet at the same moment.
      if (!isFirst && this.random() < 0.1 && this.payments.length < count) round.push(this.newPayment(from, [], false));
      await rig.run(Promise.all([this.trouble(round[0]!), ...round.map((payment) => this.pay(payment))]));
    }

    await rig.pass(400);
    for (const from of this.senders) await rig.run(this.pay(this.newPayment(from, [], true, 'plain')));
    await rig.pass(120);
  }

  private oneOf<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.random() * items.length)]!;
  }

  private upTo(most: number): number {
    return 1 + Math.floor(this.random() * most);
  }

  private count(name: string): void {
    this.counts[name] = (this.counts[name] ?? 0) + 1;
  }

  private async newSender(): Promise<Person> {
    const version = this.senders.length % 2 ? WalletVersions.v4R2 : WalletVersions.v5R1;
    const sender = personOf(`sender ${this.senders.length}`, version);
    const funds = { address: sender.wallet.address.toString(), amount: `${WEALTH}` };
    await this.rig.control.fund(funds);
    await this.rig.control.fund({ ...funds, jetton: master.toString() });
    await this.rig.pass(6);
    this.senders.push(sender);
    return sender;
  }

  private newPayment(from: Person, faults: Fault[], mustSucceed: boolean, wanted?: Kind): Payment {
    const kinds: Kind[] = ['plain', 'plain', 'plain', 'token', 'batch'];
    if (from.wallet.maxMessages > 4) kinds.push('gasless', 'gasless');
    if (!mustSucceed) kinds.push(this.oneOf(['tooMuch', 'batchTooMuch']));
    const kind = wanted ?? this.oneOf(kinds);
    const parts = Array.from({ length: kind.startsWith('batch') ? 3 : 1 }, (_, index) => ({
      to: this.oneOf(this.recipients),
      amount: index === 0 && /tooMuch/i.test(kind) ? 2n * WEALTH : BigInt(1_000_000 + this.upTo(1_000_000)),
      isToken: kind === 'token' || kind === 'gasless' || index === 2,
    }));
    const validFor = this.random() < 0.8 ? 10 + this.upTo(30) : undefined;
    const payment = { name: `payment ${this.payments.length}`, from, kind, parts, validFor, faults, attempts: [] };
    this.payments.push(payment);
    return payment;
  }

  /** Has the payment's faults begin, and end after a while. */
  private async trouble({ faults, kind, validFor = 300, from }: Payment): Promise<void> {
    const { rig } = this;
    const { control, clock } = rig;
    const has = (fault: Fault) => faults.includes(fault);
    const path = SEND_PATHS[kind === 'gasless' ? 1 : 0];
    const often = () => this.oneOf([1, 1, 3, 1000]);
    const isLate = has('late') || has('afterExpiry');

    if (has('lostAnswer')) {
      // A refusal of the first post is believed once a block has passed. No server refuses what it delivers later.
      const status = this.oneOf(isLate ? [undefined, 504] : [undefined, 504, 400]);
      await control.lose({ path, status, times: this.upTo(3) });
    }
    if (has('refusal')) {
      const answer = kind === 'gasless' ? { status: 200, body: { ok: false, error: 'try-later' } } : { status: 400 };
      await control.fault({ path, ...answer, times: this.upTo(2) });
    }
    if (has('serverError')) await control.fault({ path, status: this.oneOf([500, 429, 408]), times: often() });
    if (has('nothingDone')) await control.fault({ path, status: 200, body: { status: 1, ok: true }, times: often() });
    if (isLate) await control.postpone({ blocks: has('afterExpiry') ? validFor + this.upTo(60) : this.upTo(validFor) });
    if (has('laggingNode')) await control.lag({ blocks: this.upTo(20) });
    rig.isStreamSilent = has('silentStream');
    rig.isStalled = has('stalledChain');

    await clock.wait(this.upTo(1900));
    if (has('failingReads')) await control.fault({ path: this.oneOf(READ_PATHS), status: 500, times: often() });
    if (has('incoming')) for (let i = 0; i < 25; i++) pay(rig.chain, { to: from.wallet.address, value: 1_000_000n });
    if (has('restart')) {
      await clock.wait(this.oneOf([0, 3000, 35_000]));
      this.process.abort();
      this.process = new AbortController();
      rig.restart();
      this.listen();
    }

    if (faults.length > 0) await clock.wait(1000 * this.oneOf([5, 20, 45, 80, 80, 340]));
    for (const one of [...SEND_PATHS, ...READ_PATHS]) await control.fault({ path: one, times: 0 });
    await control.postpone({ blocks: 0, times: 0 });
    await control.lag({ blocks: 0 });
    rig.isStreamSilent = false;
    rig.isStalled = false;
  }

  /** Like a user: pays again after each `notSent`, and whenever the app lets them. */
  private async pay(payment: Payment): Promise<void> {
    // The faults are in place first.
    await this.rig.clock.wait(0);
    for (;;) {
      const { signal } = this.process;
      try {
        const attempt = await this.attempt(payment, signal);
        const [outcome] = attempt.told;
        if (outcome?.status === 'sent' || (outcome?.reason === 'failed' && payment.kind === 'tooMuch')) return;
      } catch (error) {
        if (error instanceof SigningRefused) this.count(`signing refused: ${error.reason}`);
        else if (!signal.aborted) throw error;
        if (error instanceof SigningRefused && error.reason === 'wentThrough') return;
      }
      await this.rig.clock.wait(this.oneOf([0, 5000, 25_000]));
    }
  }

  /** Ends with the final outcome, or when the transfer has lapsed. */
  private async attempt(payment: Payment, signal: AbortSignal): Promise<Attempt> {
    const { rig } = this;
    const { from, kind, validFor } = payment;
    const { wallet } = from;
    const name = `${payment.name}, attempt ${payment.attempts.length}`;
    const messages = await this.messagesOf(payment, name);
    signal.throwIfAborted();
    const state = await rig.openTransfers.prepareSigning(wallet, mainnet, signal);
    const timeout = transferTimeout(state.now, validFor && state.now + validFor);
    const signing = { seqno: state.seqno, timeout, secretKey: from.keys.secretKey };
    const transfer = buildTransfer({ wallet, messages, viaRelay: kind === 'gasless' }, signing);

    const { body, external } = transfer;
    const { promise: woken, resolve: wake } = Promise.withResolvers<void>();
    const attempt: Attempt = {
      name,
      from: wallet.address,
      body,
      hash: external.hash(),
      wasUnknown: false,
      hasLapsed: false,
      told: [],
      wake,
    };
    const record = { fees: 0n, amount: -1n, address: payment.parts[0]!.to, body: null };
    if (payment.attempts.length === 0) this.interfere(payment, body);
    const posted = rig.openTransfers.post({ transfer, network: mainnet, state, record }).then((outcome) => {
      if (outcome.status !== 'unknown') this.hear(attempt, outcome);
    });
    this.attempts.push(attempt);
    payment.attempts.push(attempt);
    const restarted = new Promise((resolve) => signal.addEventListener('abort', resolve, { once: true }));
    await Promise.race([posted, restarted]).catch((error) => {
      payment.attempts.pop();
      throw error;
    });
    if (attempt.told.length > 0) return attempt;

    attempt.wasUnknown = true;
    this.count('unknown');
    // Whatever the alert says, some try again at once.
    if (this.random() < 0.5) {
      await this.attempt(payment, this.process.signal).then(
        () => this.wrong.push(`${name}: another was signed while it was unknown`),
        (error) => this.count(error instanceof SigningRefused ? `signing refused: ${error.reason}` : 'interrupted'),
      );
    }
    await woken;
    return attempt;
  }

  /** What others do between the signing and the post. */
  private interfere({ faults, from, kind }: Payment, body: Cell): void {
    const { chain, localnet } = this.rig;
    const { address } = from.wallet;
    if (faults.includes('copiedBody') && kind !== 'gasless') pay(chain, { to: address, value: 10_000_000n, body });
    if (!faults.includes('otherDevice')) return;
    try {
      sendFrom(chain, from, localnet.world.now(), internal({ to: address, value: 1n, bounce: false }));
    } catch (error) {
      if (!(error instanceof NotAccepted)) throw error;
    }
  }

  private async messagesOf({ from: { wallet }, parts, kind }: Payment, name: string): Promise<DraftMessage[]> {
    const { rig } = this;
    const jettonWallet = walletOf(rig.chain, master, wallet.address)!;
    const tokens = ({ to, amount }: Part, index: number) => ({
      queryId: 0n,
      amount,
      destination: to,
      responseDestination: wallet.address,
      customPayload: null,
      forwardTonAmount: 1n,
      forwardPayload: commentBody(`${name}, part ${index}`),
    });
    if (kind === 'gasless') {
      const request = { wallet, network: mainnet, master, jettonWallet, stateInit: null, relay: relayAddress };
      const retry = createBackoffFailable({ maxFailureCount: 1 });
      // No hints are cached here, so the unit that an estimate leaves out isn't given back.
      const transfer = tokens({ ...parts[0]!, amount: parts[0]!.amount + 1n }, 0);
      const offer = await rig.tracked(estimateGasless({ ...request, transfer, tonFees: 5_000_000n }, { retry }));
      if (!offer.ok) throw new Error(offer.error);
      return offer.messages;
    }
    return parts.map((part, index) => ({
      target: (part.isToken ? jettonWallet : part.to).toString(),
      amount: part.isToken ? 100_000_000n : part.amount,
      payload: part.isToken ? jettonTransferBody(tokens(part, index)) : commentBody(`${name}, part ${index}`),
      amountAll: false,
      stateInit: null,
      bounce: part.isToken,
    }));
  }

  private listen(): void {
    this.rig.openTransfers.listen(({ transfer, outcome }) => {
      this.hear(this.attempts.findLast(({ body }) => body.equals(transfer.body))!, outcome);
    });
  }

  private hear(attempt: Attempt, outcome: TonTransferNews['outcome']): void {
    if (outcome.status === 'lapsed') attempt.hasLapsed = true;
    else attempt.told.push(outcome);
    const isSent = outcome.status === 'sent';
    this.count(outcome.status === 'notSent' ? `notSent: ${outcome.reason}` : outcome.status);
    if (isSent && outcome.missing > 0) this.count('sent: with missing messages');

    const record = pendingTransactionsState
      .get(attempt.from, mainnet)
      .find(({ hash }) => equalBytes(hash, attempt.hash));
    const agrees = isSent
      ? record?.status === 'sent' && record.lt === outcome.lt
      : record?.status !== 'pending' && record?.status !== 'sent';
    if (!agrees) this.wrong.push(`${attempt.name}: ${outcome.status}, but its record is ${record?.status}`);
    attempt.wake();
  }
}

/** What the recipients got, by comment. Asks nothing but the ledger. */
function arrivals(rig: PaymentRig, recipients: Address[]): Map<string, Part[]> {
  const all = new Map<string, Part[]>();
  for (const to of recipients) {
    for (const { inMessage } of rig.historyOf(to)) {
      if (inMessage?.info.type !== 'internal' || inMessage.body.bitLength < 32) continue;
      const slice = inMessage.body.beginParse();
      const isToken = slice.loadUint(32) === TRANSFER_NOTIFICATION;
      const amount = isToken ? slice.skip(64).loadCoins() : inMessage.info.value.coins;
      if (isToken) slice.loadAddress();
      const comment = readComment(isToken ? loadForwardPayload(slice)! : inMessage.body)!;
      all.set(comment, [...(all.get(comment) ?? []), { to, amount, isToken }]);
    }
  }
  return all;
}

function judge(rig: PaymentRig, payments: Payment[], recipients: Address[]): string[] {
  const wrong: string[] = [];
  const arrived = arrivals(rig, recipients);
  const describe = (parts: Part[]) => parts.map(({ to, amount, isToken }) => `${amount} ${isToken} ${to}`).join(', ');

  for (const { name, kind, parts, faults, attempts } of payments) {
    const complain = (who: string, what: string) => wrong.push(`${who} (${kind}; ${faults.join(', ')}): ${what}`);
    const payable = parts.filter(({ amount }) => amount < WEALTH);
    let paid = 0;
    for (const attempt of attempts) {
      const got = parts.flatMap((_, index) => arrived.get(`${attempt.name}, part ${index}`) ?? []);
      const [outcome, second] = attempt.told;
      // Of one that the user was told to send again, only a success is news.
      if (second || (!outcome && !attempt.hasLapsed)) complain(attempt.name, `${attempt.told.length} outcomes`);
      const isSent = outcome?.status === 'sent';
      if (describe(got) !== describe(isSent ? payable : [])) {
        complain(attempt.name, `${JSON.stringify(outcome)}, but there arrived: ${describe(got) || 'nothing'}`);
      }
      if (isSent && outcome.missing !== parts.length - payable.length) complain(attempt.name, 'wrong count');
      if (got.length > 0) paid++;
    }
    if (paid !== Math.min(1, payable.length)) complain(name, `paid ${paid} times`);
  }

  for (const { address, transfers } of readStoredWallets(rig.store)) {
    if (transfers.length > 0) wrong.push(`${address} has a transfer that stays unknown`);
    const records = pendingTransactionsState.get(address, mainnet);
    if (records.some(({ status }) => status === 'pending')) wrong.push(`${address} has a record that stays pending`);
  }
  return wrong;
}
