import { createBackoffFailable } from '@/core/calls/backoff';
import { buildTransfer, type DraftMessage, transferTimeout } from '@/screens/transfer/data/buildTransfer';
import { estimateGasless } from '@/screens/transfer/data/estimateGasless';
import { SigningRefused, type TonTransferNews } from '@/sync/transfers/createOpenTransfers';
import { pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import { readStoredWallets } from '@/sync/transfers/storedTransfers';
import { isSettled } from '@/sync/transfers/transferLife';
import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody, readComment } from '@/ton/comment';
import { jettonTransferBody, loadForwardPayload } from '@/ton/contracts/jettonTransfer';
import type { FinalOutcome, GivenUp } from '@/ton/postTransfer';
import { internal } from '@/ton/tlb/message';
import { loadTransaction } from '@/ton/tlb/transaction';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Person, sendFrom } from '../../localnet/people';
import { relayAddress } from '../../localnet/services/gasless';
import { NotAccepted } from '../../localnet/ton/chain';
import { dollarMaster } from '../../localnet/ton/genesis';
import { readWallet, walletOf } from '../../localnet/ton/jettons';
import { pay } from '../../localnet/ton/treasury';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from './paymentRig';
import { SimpleUser } from './SimpleUser';
import { seededRandom } from './seededRandom';

const YEAR = 31_536_000;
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

type Word = FinalOutcome | GivenUp;

/** What the user wants. However often they confirm it, its transfers have the same comments. */
interface Payment {
  name: string;
  from: Person;
  kind: Kind;
  parts: Part[];
  /** Seconds, where the order has a time of its own. */
  validFor?: number;
  faults: Fault[];
  /** Unix seconds, of the last that was signed. */
  expiry?: number;
  /** All that the user has read of it since they last confirmed it. */
  word?: Word;
  /** The user was told that they will be told. */
  isPromised?: boolean;
  /** External messages, in hex. */
  hashes: string[];
}

export const FAULTS = [
  /** The message is taken, and the answer lost or an error. */
  'lostAnswer',
  /** The system hands a request in again by itself, and the app hears the second answer alone. */
  'postedTwice',
  'refusal',
  'serverError',
  'nothingDone',
  'late',
  'afterExpiry',
  'failingReads',
  'laggingNode',
  'silentStream',
  'stalledChain',
  /** By an hour. */
  'clockSet',
  /** A part of TON's servers have a clock that is wrong by hours or a year. Some name blocks that don't exist, too. */
  'wrongServerClock',
  /** A part of TON's answers about accounts are those of an earlier block. */
  'oldAnswers',
  /** A part of TON's answers are wrong, in any way that can be told from the truth. */
  'liar',
  'incoming',
  'copiedBody',
  'otherDevice',
  /** News can't be read for a while. */
  'locked',
  /** Of the process, before or after any request or write. */
  'end',
] as const;
export type Fault = (typeof FAULTS)[number];

export interface Report {
  /** How often each outcome, reason and refusal came. */
  counts: Record<string, number>;
  /** Where the user was told something else than the ledger shows. */
  wrong: string[];
}

/** Makes payments as a simple user would, each under faults that follow from the seed, and judges by the ledger. */
export async function payUnderFaults({
  seed,
  count,
  kinds = FAULTS,
  faultRate = 0.13,
  hasStream = true,
}: {
  seed: number;
  count: number;
  kinds?: readonly Fault[];
  /** How likely each kind of fault is to meet a payment. */
  faultRate?: number;
  /** False where no socket gets through. */
  hasStream?: boolean;
}): Promise<Report> {
  const rig = await openPaymentRig(seededRandom(seed + 1));
  rig.isStreamSilent = !hasStream;
  try {
    const play = new Play(rig, seededRandom(seed), { kinds, faultRate, hasStream });
    await play.all(count);
    return { counts: play.counts, wrong: play.judge() };
  } finally {
    await rig.close();
  }
}

class Play extends SimpleUser<PaymentRig> {
  private readonly arrived = new Map<string, Part[]>();
  private readonly seenLt = new Map<Address, bigint>();
  private readonly payments: Payment[] = [];
  private readonly recipients = ['a', 'b', 'c'].map((name) => personOf(name, WalletVersions.v4R2).wallet.address);
  private readonly senders: Person[] = [];

  constructor(
    rig: PaymentRig,
    random: () => number,
    private readonly mix: { kinds: readonly Fault[]; faultRate: number; hasStream: boolean },
  ) {
    super(rig, random);
  }

  async all(count: number): Promise<void> {
    const { rig } = this;
    const { kinds, faultRate } = this.mix;
    this.open();
    await rig.control.relay({ cooldown: 20 });
    for (const address of this.recipients) pay(rig.chain, { to: address, value: WEALTH });

    while (this.payments.length < count) {
      const isFirst = this.senders.length < 2 || this.random() < 0.1;
      const from = isFirst ? await this.newSender() : this.oneOf(this.senders);
      const faults = kinds.filter(() => this.random() < faultRate);
      const payment = this.newPayment(from, faults, isFirst);
      const round = [this.trouble(payment), this.pay(payment)];
      // Another screen, or a web app, pays from the same wallet at the same moment.
      if (!isFirst && this.random() < 0.1) round.push(this.pay(this.newPayment(from, [], false)));
      await rig.run(Promise.all(round));
    }

    await rig.pass(400);
    for (const from of this.senders) await rig.run(this.pay(this.newPayment(from, [], true, 'plain')));
    await rig.pass(120);
    await this.expectNoNews();
  }

  protected listen(signal: AbortSignal): void {
    this.rig.openTransfers.listen((news) => void this.readNews(news, signal));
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
    const payment = { name: `payment ${this.payments.length}`, from, kind, parts, validFor, faults, hashes: [] };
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
      await control.lose({ path, status: this.oneOf([undefined, 504, 400]), times: this.upTo(6) });
    }
    if (has('postedTwice')) await control.repeat({ path, times: this.upTo(3) });
    if (has('refusal')) {
      const answer = kind === 'gasless' ? { status: 200, body: { ok: false, error: 'try-later' } } : { status: 400 };
      await control.fault({ path, ...answer, times: this.upTo(6) });
    }
    if (has('serverError')) await control.fault({ path, status: this.oneOf([500, 429, 408]), times: often() });
    if (has('nothingDone')) await control.fault({ path, status: 200, body: { status: 1, ok: true }, times: often() });
    if (isLate) await control.postpone({ blocks: has('afterExpiry') ? validFor + this.upTo(60) : this.upTo(validFor) });
    if (has('laggingNode')) await control.lag({ blocks: this.upTo(20), share: this.oneOf([0.1, 1]) });
    rig.isStreamSilent = has('silentStream') || !this.mix.hasStream;
    rig.isStalled = has('stalledChain');
    if (has('wrongServerClock'))
      rig.wrongClocks = {
        share: this.oneOf([0.1, 0.5]),
        seconds: this.oneOf([-7200, 7200, YEAR]),
        blocks: this.oneOf([0, 1_000_000]),
      };
    if (has('oldAnswers')) rig.oldAnswers = { share: this.oneOf([0.1, 0.5, 0.9]), blocks: this.upTo(400) };
    if (has('liar')) rig.lies = 0.1 + this.random() * 0.4;

    await clock.wait(this.upTo(1900));
    this.isLocked = has('locked');
    if (has('failingReads')) await control.fault({ path: this.oneOf(READ_PATHS), status: 500, times: often() });
    if (has('incoming')) for (let i = 0; i < 25; i++) pay(rig.chain, { to: from.wallet.address, value: 1_000_000n });
    if (has('end')) rig.stepsToEnd = this.upTo(this.oneOf([10, 60]));
    await clock.wait(this.oneOf([0, 3000, 35_000]));
    if (has('clockSet')) rig.clockError = this.oneOf([-3_600_000, 0, 3_600_000]);

    if (faults.length > 0) await clock.wait(1000 * this.oneOf([5, 20, 45, 80, 80, 340]));
    if (this.isLocked && this.random() < 0.5) rig.app.end();
    this.isLocked = false;
    for (const one of [...SEND_PATHS, ...READ_PATHS]) await control.fault({ path: one, times: 0 });
    await control.postpone({ blocks: 0, times: 0 });
    await control.lag({ blocks: 0 });
    rig.isStreamSilent = !this.mix.hasStream;
    rig.isStalled = false;
    rig.wrongClocks = { share: 0, seconds: 0, blocks: 0 };
    rig.oldAnswers = { share: 0, blocks: 0 };
    rig.lies = 0;
    rig.stepsToEnd = 0;
  }

  /** Until the user believes that it is paid, or gives it up. Nobody confirms it again while told to wait. */
  private async pay(payment: Payment): Promise<void> {
    const { rig } = this;
    const { clock } = rig;
    // The faults are in place first.
    await clock.wait(0);
    for (;;) {
      // Nobody can press a button below an alert. What the user hears meanwhile counts.
      while (this.isLocked || this.unread > 0 || rig.app.signal.aborted) await clock.wait(500);
      if (payment.word?.status === 'sent') return;
      payment.word = undefined;
      await this.confirm(payment);
      for (const limit = clock.now() + 7_200_000; !payment.word && this.mustWait(payment); ) {
        if (clock.now() > limit) return void this.complain(payment, 'the promised word never came');
        await clock.wait(5000);
      }
      await clock.wait(this.oneOf([0, 5000, 25_000, 60_000]));
      if (this.isDone(payment)) return;
      if (payment.word && (payment.kind === 'tooMuch' || this.random() < 0.1)) break;
    }
    // The user pays somebody else, or nobody.
    if (this.random() < 0.5) await this.pay(this.newPayment(payment.from, [], true));
  }

  /** The user was told, or sees it in the history. */
  private isDone({ name, parts, word }: Payment): boolean {
    return word ? word.status === 'sent' : this.arrivals().has(`${name}, part ${parts.length - 1}`);
  }

  private mustWait({ from, isPromised, hashes }: Payment): boolean {
    const { rig } = this;
    if (isPromised || rig.app.signal.aborted || rig.clock.now() < this.openedAt + 20_000) return true;
    return pendingTransactionsState
      .get(from.wallet.address, mainnet)
      .some(({ status, hash }) => status === 'pending' && hashes.includes(toHex(hash)));
  }

  /** Ends when the screen has nothing more to say, or with the process. */
  private async confirm(payment: Payment): Promise<void> {
    const { signal } = this.rig.app;
    const ended = new Promise<void>((end) => signal.addEventListener('abort', () => end()));
    const sending = this.send(payment).then(
      async (outcome) => {
        this.count(outcome.status === 'notSent' ? `notSent: ${outcome.reason}` : outcome.status);
        if (outcome.status !== 'unknown') {
          const isComplete = outcome.status === 'sent' && outcome.missing === 0;
          if (isComplete && signal.aborted) return;
          if (!isComplete && !(await this.reads(signal, outcome.final))) {
            // It is told again, or something newer is.
            payment.isPromised = !payment.word;
            return;
          }
          outcome.heard?.();
          this.hear(payment, outcome);
          return;
        }
        payment.isPromised = !payment.word;
        // Whatever the alert says, some try again at once.
        if (this.random() < 0.5) return;
        await this.send(payment).then(
          () => this.complain(payment, 'another was signed while it was unknown'),
          (error) => this.count(`while unknown: ${error.message}`),
        );
      },
      async (error) => {
        this.count(error instanceof SigningRefused ? error.message : 'nothing sent');
        if (!(error instanceof SigningRefused)) throw error;
        const isRead = await this.reads(signal);
        // The alert says that the transfer went through.
        if (isRead && error.reason === 'wentThrough')
          this.hear(payment, { status: 'sent', missing: 0, lt: 0n, block: 0, now: 0 });
      },
    );
    await Promise.race([sending, ended]);
  }

  private async send(payment: Payment) {
    const { openTransfers } = this.rig;
    const { from, kind, validFor } = payment;
    const { wallet } = from;
    const landings = openTransfers.landings();
    const messages = await this.messagesOf(payment);
    const state = { ...(await openTransfers.prepareSigning(wallet, mainnet)), landings };
    const timeout = transferTimeout(state.now, validFor && state.now + validFor);
    const signing = { seqno: state.seqno, timeout, secretKey: from.keys.secretKey };
    const transfer = buildTransfer({ wallet, messages, viaRelay: kind === 'gasless' }, signing);
    if (payment.hashes.length === 0) this.interfere(payment, transfer.body);
    payment.expiry = transfer.expiry ?? 0;
    payment.hashes.push(toHex(transfer.external.hash()));
    const record = { fees: 0n, amount: -1n, address: payment.parts[0]!.to, body: null };
    return openTransfers.post({ transfer, network: mainnet, state, record, recipients: [] });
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

  private async readNews({ transfer, outcome, final, heard }: TonTransferNews, signal: AbortSignal): Promise<void> {
    if (!(await this.reads(signal, final))) return;
    this.count('news');
    this.count(`news: ${outcome.status}`);
    this.hear(this.payments.find(({ hashes }) => hashes.includes(toHex(transfer.external.hash())))!, outcome);
    heard();
  }

  private hear(payment: Payment, word: Word): void {
    const before = payment.word;
    if (before?.status === 'sent') {
      // This one was not sent, since the earlier one went through.
      if (word.status === 'notSent' && word.reason === 'overtaken') return;
      // The process has ended before it could note that the user has read this.
      if (word.status === 'sent' && word.lt === before.lt) return;
      this.complain(payment, `"${word.status}" after "sent"`);
    }
    if (word.status === 'notSent' && word.reason === 'expired' && this.rig.chain.newest.time <= payment.expiry!)
      this.complain(payment, 'it can still land');
    payment.word = word;
    payment.isPromised = false;
  }

  private complain({ name, kind, faults }: Payment, what: string): void {
    this.wrong.push(`${name} (${kind}; ${faults.join(', ')}): ${what}`);
  }

  private async messagesOf({ name, from: { wallet }, parts, kind }: Payment): Promise<DraftMessage[]> {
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
      const { balance } = readWallet(rig.chain, jettonWallet)!;
      const request = { wallet, network: mainnet, master, jettonWallet, balance, stateInit: null, relay: relayAddress };
      const retry = createBackoffFailable({ maxFailureCount: 1 });
      const transfer = tokens(parts[0]!, 0);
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

  /** What the recipients got, by comment. Asks nothing but the ledger. */
  private arrivals(): ReadonlyMap<string, Part[]> {
    const { chain } = this.rig;
    for (const to of this.recipients) {
      const seen = this.seenLt.get(to) ?? 0n;
      let next = chain.account(to).last;
      if (next) this.seenLt.set(to, next.lt);
      while (next && next.lt > seen) {
        const [cell] = chain.transactions(to, next.lt, next.hash, 1);
        const { inMessage, prevTransactionLt, prevTransactionHash } = loadTransaction(cell!.beginParse());
        next = { lt: prevTransactionLt, hash: prevTransactionHash };
        if (inMessage?.info.type !== 'internal' || inMessage.body.bitLength < 32) continue;
        const slice = inMessage.body.beginParse();
        const isToken = slice.loadUint(32) === TRANSFER_NOTIFICATION;
        const amount = isToken ? slice.skip(64).loadCoins() : inMessage.info.value.coins;
        if (isToken) slice.loadAddress();
        const comment = readComment(isToken ? loadForwardPayload(slice)! : inMessage.body)!;
        this.arrived.set(comment, [...(this.arrived.get(comment) ?? []), { to, amount, isToken }]);
      }
    }
    return this.arrived;
  }

  judge(): string[] {
    const { rig } = this;
    const arrived = this.arrivals();
    const describe = (parts: Part[]) => parts.map(({ to, amount, isToken }) => `${amount} ${isToken} ${to}`).join(', ');
    for (const payment of this.payments) {
      const { name, parts, word } = payment;
      const payable = parts.filter(({ amount }) => amount < WEALTH);
      const got = parts.flatMap((_, index) => arrived.get(`${name}, part ${index}`) ?? []);
      // Without a word the user has seen it in the history.
      const isPaid = !word || word.status === 'sent';
      if (describe(got) !== describe(isPaid ? payable : [])) {
        this.complain(
          payment,
          `the last word was ${JSON.stringify(word)}, but there arrived: ${describe(got) || 'nothing'}`,
        );
      }
      if (word?.status === 'sent' && word.missing !== parts.length - payable.length)
        this.complain(payment, 'wrong count');
    }
    for (const { address, transfers } of readStoredWallets(rig.store)) {
      if (!transfers.every(({ life }) => isSettled(life))) this.wrong.push(`${address} has a transfer that stays`);
      const records = pendingTransactionsState.get(address, mainnet);
      if (records.some(({ status }) => status === 'pending'))
        this.wrong.push(`${address} has a record that stays pending`);
    }
    return this.wrong;
  }
}
