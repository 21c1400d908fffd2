import { type Address, getBase64EncodedWireTransaction, getTransactionDecoder } from '@solana/kit';
import type { SolanaTransferNews } from '@/screens/transfer/solana/data/createOpenSolanaTransfers';
import { type InstructionsTransfer, paramsToTransfer } from '@/screens/transfer/solana/data/paramsToTransfer';
import {
  type Posted,
  type Signer,
  signAndSendSolanaOrder,
  signAndSendSolanaTransaction,
} from '@/screens/transfer/solana/data/signAndSend';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import type { PendingSolanaTransaction } from '@/sync/transfers/pendingRecords';
import { fromBase64, utf8 } from '@/ton/bytes';
import { HttpError } from '@/ton/client/http';
import { type Payer, signedBy, solTransfer, unsignedTransaction } from '../../localnet/solana/payers';
import { lieFor } from './lies';
import { mainnet } from './paymentRig';
import { SimpleUser } from './SimpleUser';
import { seededRandom } from './seededRandom';
import { openSolanaRig, orderOf, PROVIDER, PUBLIC, SOL, type SolanaRig, usdc } from './solanaRig';

const WEALTH = 100_000n * SOL;
const SLOT_MS = 400;
const TIMEOUT_MS = 15_000;
const MEMO = 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr' as Address;
const NODES = ['provider', 'public'] as const;
const pathTo = { provider: PROVIDER, public: PUBLIC };
/** A provider's gateway says so whether or not it has passed the payment on. */
const internalError = { status: 200, body: { error: { code: -32603, message: 'Internal error' } } };

export const SOLANA_FAULTS = [
  /** A node takes the transaction and forgets it. */
  'forgetfulNode',
  'lateLanding',
  /** It may have been delivered, or not. */
  'unclearAnswer',
  'busyNode',
  /** The system hands a request in again by itself, and the app hears the second answer alone. */
  'postedTwice',
  'laggingNode',
  'silentNode',
  /** It takes requests, and never answers. */
  'muteNode',
  'failingReads',
  /** One node calls a block hash expired that isn't. */
  'hashDenied',
  /** No node says what has become of a transaction, until some have deleted it. */
  'shortHistory',
  /** Some of its answers are wrong, and look right. */
  'liar',
  /** At any call or write. */
  'end',
  /** What is told can't be read for a while. */
  'locked',
] as const;
export type SolanaFault = (typeof SOLANA_FAULTS)[number];

/** What the user wants. However often they confirm it, all its transactions have this name as their comment. */
interface Payment {
  name: string;
  /** A bill is built and signed by the recipient, who pays its fee. */
  kind: 'coins' | 'tokens' | 'bill';
  from: Payer;
  to: Payer;
  /** No other payment has it. */
  amount: bigint;
  faults: SolanaFault[];
  /** What the user was told since they last confirmed it. */
  word?: 'sent' | 'failed';
  /** The user was told to wait, and that they will be told. */
  isPromised?: boolean;
  /** The user has closed its screen, thinks that this has cancelled it, and begins again. */
  isImpatient?: boolean;
  /** It has failed, and the user pays somebody else instead. */
  isGivenUp?: boolean;
}

export interface SolanaReport {
  /** How often each outcome and refusal came. */
  counts: Record<string, number>;
  /** Where the user was told something else than the ledger shows. */
  wrong: string[];
}

/** Makes payments as a simple user would, each under a mix of faults that follows from the seed, and judges by the ledger. */
export async function paySolanaUnderFaults({
  seed,
  count,
  kinds = SOLANA_FAULTS,
  faultRate = 0.2,
}: {
  seed: number;
  count: number;
  kinds?: readonly SolanaFault[];
  /** How likely each kind of fault is to meet a payment. */
  faultRate?: number;
}): Promise<SolanaReport> {
  const rig = await openSolanaRig(seededRandom(seed + 1));
  try {
    const play = new Play(rig, seededRandom(seed), kinds, faultRate);
    await play.all(count);
    return { counts: play.counts, wrong: play.judge() };
  } finally {
    await rig.close();
  }
}

class Play extends SimpleUser<SolanaRig> {
  private readonly payments: Payment[] = [];
  private readonly senders: Payer[];
  private readonly recipients: Payer[];
  private readonly arrivals = new Map<string, number>();
  /** All answers by method. */
  private readonly told = new Map<string, string[]>();
  private liars: { paths: string[]; share: number } = { paths: [], share: 0 };

  constructor(
    rig: SolanaRig,
    random: () => number,
    private readonly kinds: readonly SolanaFault[],
    private readonly faultRate: number,
  ) {
    super(rig, random);
    this.senders = Array.from({ length: 8 }, () => rig.person(WEALTH, WEALTH));
    this.recipients = Array.from({ length: 3 }, () => rig.person(SOL, 1n));
    rig.chain.listeners.add(({ err, steps }) => {
      const name = `${steps.find(({ programId }) => programId === MEMO)?.data}`;
      if (!err) this.arrivals.set(name, (this.arrivals.get(name) ?? 0) + 1);
    });
  }

  async all(count: number): Promise<void> {
    const { rig } = this;
    if (this.kinds.includes('liar')) rig.answer = this.answer;
    this.open();
    while (this.payments.length < count) {
      const faults = this.kinds.filter(() => this.random() < this.faultRate);
      const payment = this.newPayment(this.oneOf(this.senders), faults);
      const round = [this.trouble(payment), this.pay(payment)];
      // A web app pays from the same wallet at the same moment.
      if (this.random() < 0.1) round.push(this.pay(this.newPayment(payment.from, [])));
      await rig.run(Promise.all(round));
    }
    await rig.pass(600);
    await this.expectNoNews();
  }

  protected listen(signal: AbortSignal): void {
    this.rig.transfers.listen((news) => void this.readNews(news, signal));
  }

  /** Answers for a node that may be a liar by now. */
  private readonly answer: SolanaRig['answer'] = async (path, method, ask) => {
    const { paths, share } = this.liars;
    // Nobody can check how far back a node's history goes, nor a refusal that both nodes agree on.
    const isLastWord =
      method === 'getFirstAvailableBlock' || (method === 'simulateTransaction' && paths.includes(PROVIDER));
    const isLie = paths.includes(path) && !isLastWord && this.random() < share;
    if (isLie && method === 'sendTransaction' && this.random() < 0.3) return Response.json({ result: 'taken' });
    if (isLie && this.random() < 0.1) return ask(path.replace('mainnet', 'testnet'));
    const response = await ask();
    if (response.status !== 200) return response;
    const text = await response.text();
    const earlier = this.told.get(method) ?? [];
    this.told.set(method, earlier);
    earlier.push(text);
    return new Response(isLie ? lieFor(JSON.parse(text), earlier, this.random) : text);
  };

  private newPayment(from: Payer, faults: SolanaFault[]): Payment {
    const kind = this.oneOf(['coins', 'coins', 'coins', 'tokens', 'bill'] as const);
    const count = this.payments.length;
    const amount = BigInt(count + 1) + (this.random() < 0.05 ? 2n * WEALTH : 0n);
    // Some have no token account yet.
    const to = kind === 'tokens' && this.random() < 0.3 ? this.rig.person() : this.oneOf(this.recipients);
    const payment = { name: `payment ${count}`, kind, from, to, amount, faults };
    this.payments.push(payment);
    return payment;
  }

  /** Has the payment's faults begin, and end after a while. */
  private async trouble({ faults }: Payment): Promise<void> {
    const { rig } = this;
    const { control, clock } = rig;
    const has = (fault: SolanaFault) => faults.includes(fault);
    const often = () => this.oneOf([1, 1, 3, 1000]);
    const someNodes = () => this.oneOf([['provider'], ['provider'], ['public'], NODES] as const);
    const fail = async (method: string, fault: object) => {
      const times = often();
      for (const node of someNodes()) await control.fault({ path: pathTo[node] + method, times, ...fault });
    };

    if (has('forgetfulNode')) await fail('sendTransaction', { status: 200, body: { result: 'taken' } });
    if (has('unclearAnswer')) {
      const answer = this.oneOf([{}, { status: 200 }, { status: 400 }, { status: 502 }, internalError]);
      for (const node of someNodes()) {
        const fault = { path: `${pathTo[node]}sendTransaction`, ...answer, times: often() };
        await (this.random() < 0.5 ? control.lose(fault) : control.fault({ status: 504, ...fault }));
      }
    }
    if (has('busyNode')) await fail('sendTransaction', { status: 429 });
    if (has('postedTwice')) {
      for (const node of NODES) await control.repeat({ path: `${pathTo[node]}sendTransaction` });
    }
    if (has('silentNode')) await fail('', { status: 503 });
    if (has('failingReads')) {
      await fail(this.oneOf(['getSignatureStatuses', 'isBlockhashValid', 'getLatestBlockhash']), { status: 500 });
    }
    if (has('hashDenied')) {
      const body = { result: { context: { slot: rig.chain.slot }, value: false } };
      await control.fault({ path: `${pathTo[this.oneOf(NODES)]}isBlockhashValid`, status: 200, body, times: often() });
    }
    if (has('shortHistory')) {
      for (const node of NODES)
        await control.fault({ path: `${pathTo[node]}getSignatureStatuses`, times: 1e6, status: 500 });
    }
    if (has('laggingNode')) await control.solanaLag({ node: this.oneOf(NODES), slots: this.upTo(300) });
    // Who has no time for a request delivers it neither now nor later.
    const lateBy = has('lateLanding') && !has('busyNode') ? this.upTo(160) : 0;
    const mute = has('muteNode') ? someNodes().map((node) => pathTo[node]) : [];
    rig.beforeCall = async (path, method, [wire]) => {
      const arrive = () => rig.chain.execute(getTransactionDecoder().decode(fromBase64(wire!)));
      if (mute.includes(path)) {
        if (method === 'sendTransaction' && this.random() < 0.5) arrive();
        await clock.wait(TIMEOUT_MS);
        throw new HttpError('No answer in time');
      }
      if (!lateBy || method !== 'sendTransaction') return;
      void clock.wait(SLOT_MS * lateBy).then(arrive);
      await control.fault({ path: path + method, status: 200, body: { result: 'taken' } });
    };
    if (has('liar')) this.liars = { paths: someNodes().map((node) => pathTo[node]), share: 0.1 + 0.4 * this.random() };
    if (has('end')) rig.stepsToEnd = this.upTo(this.oneOf([10, 60]));
    if (has('locked')) {
      await clock.wait(1000 * this.upTo(15));
      this.isLocked = true;
    }

    if (faults.length > 0) await clock.wait(1000 * this.oneOf([5, 20, 45, 80, 80, 340]));
    if (this.isLocked && this.random() < 0.5) rig.app.end();
    this.isLocked = false;
    if (has('shortHistory')) {
      rig.chain.passSlots(400);
      // To whom a wrong slot was told for the beginning, a shortened history can seem whole.
      for (const node of has('liar') ? [] : someNodes())
        await control.solanaHistory({ node, firstSlot: rig.chain.slot });
    }
    await rig.calm();
    this.liars = { paths: [], share: 0 };
    for (const node of NODES) await control.solanaLag({ node, slots: 0 });
    rig.stepsToEnd = 0;
  }

  /** Until the user believes that it is paid, or gives it up. Nobody confirms it again while told to wait. */
  private async pay(payment: Payment): Promise<void> {
    const { clock } = this.rig;
    // The faults are in place first.
    await clock.wait(0);
    for (;;) {
      await this.confirm(payment);
      for (const limit = clock.now() + 7_200_000; !payment.word && this.mustWait(payment); ) {
        if (clock.now() > limit) return void this.wrong.push(`${this.nameOf(payment)}: the promised word never came`);
        await clock.wait(5000);
      }
      // Who isn't impatient looks into the history.
      if (payment.word === 'sent' || (!payment.isImpatient && this.arrivals.has(payment.name))) return;
      payment.isGivenUp = payment.word === 'failed' && (payment.amount > WEALTH || this.random() < 0.1);
      if (payment.isGivenUp) return;
      await clock.wait(this.oneOf([0, 5000, 25_000]));
    }
  }

  private mustWait(payment: Payment): boolean {
    const { rig } = this;
    const { name, from, isPromised } = payment;
    if (payment.isImpatient) return false;
    if (isPromised || rig.app.signal.aborted || rig.clock.now() < this.openedAt + 20_000) return true;
    const isShown = (record: PendingSolanaTransaction) => record.status === 'pending' && this.isOf(payment, record);
    return !this.arrivals.has(name) && rig.recordsOf(from).some(isShown);
  }

  /** Ends when the screen has nothing more to say, or with the process. */
  private async confirm(payment: Payment): Promise<void> {
    const { rig } = this;
    const { signal } = rig.app;
    // Nobody can press a button below an alert.
    while (this.isLocked || this.unread > 0) await rig.clock.wait(500);
    if (signal.aborted || payment.word === 'sent') return;

    payment.word = undefined;
    const ended = new Promise<void>((end) => signal.addEventListener('abort', () => end()));
    const closing = new AbortController();
    const isDismissed = () => closing.signal.aborted;
    let isTaken = false;
    const onTaken = () => {
      isTaken = true;
    };
    const posting = this.send(payment, { onTaken, dismissed: closing.signal, signal: closing.signal }).then(
      async ({ outcome }) => {
        this.count(outcome.status);
        if (isDismissed()) return;
        if (outcome.status === 'sent') return this.hear(payment, 'sent');
        if (outcome.status === 'failed' && !isTaken) return this.readFailure(payment, signal);
        // The rest comes as news.
        payment.isPromised ||= !payment.word;
        if (outcome.status === 'failed') return;
        await this.send(payment).then(
          () => this.wrong.push(`${this.nameOf(payment)}: another was sent while it was unknown`),
          (error) => this.count(`while unknown: ${error}`),
        );
      },
      (error) => {
        this.count(error instanceof SigningRefused ? error.message : 'nothing sent');
        if (!isDismissed() && !(error instanceof SigningRefused)) return this.readFailure(payment, signal);
      },
    );
    payment.isImpatient = this.random() < 0.05;
    const closed = payment.isImpatient ? rig.clock.wait(this.upTo(2500)).then(() => closing.abort()) : ended;
    await Promise.race([posting, ended, closed]);
  }

  private async send({ name, kind, from, to, amount }: Payment, screen: Partial<Signer> = {}): Promise<Posted> {
    const { chain, transfers, signer } = this.rig;
    await transfers.prepareSigning(from.address, mainnet);
    const by = { ...signer(from), ...screen };
    if (kind !== 'bill') {
      const token = kind === 'tokens' ? usdc : null;
      return signAndSendSolanaOrder(orderOf(to.address, amount, { comment: name, token }), by);
    }
    const bill = [solTransfer(from.address, to.address, amount), { programAddress: MEMO, data: utf8.encode(name) }];
    const offered = signedBy(to, unsignedTransaction(to.address, chain.blockhash, bill));
    const transaction = getBase64EncodedWireTransaction(offered);
    const request = await paramsToTransfer({ type: 'transaction', transaction });
    return signAndSendSolanaTransaction(request as InstructionsTransfer, by);
  }

  private async readFailure(payment: Payment, signal: AbortSignal): Promise<void> {
    if (await this.reads(signal)) this.hear(payment, 'failed');
  }

  private async readNews({ payment: content, outcome, heard }: SolanaTransferNews, signal: AbortSignal): Promise<void> {
    if (!(await this.reads(signal))) return;
    this.count('news');
    const payment = this.payments.find((payment) => this.isOf(payment, content))!;
    // Who is told to look into the history does so.
    const found = this.arrivals.has(payment.name) ? 'sent' : 'failed';
    this.hear(payment, outcome.status === 'unclear' ? found : outcome.status);
    heard();
  }

  private isOf({ name, amount }: Payment, content: SolanaTransferNews['payment']): boolean {
    if (content.type === 'tx') return content.tx.comment === name;
    return JSON.stringify(content.instructions).includes(`"amount":"${amount}"`);
  }

  private hear(payment: Payment, word: 'sent' | 'failed'): void {
    const arrived = this.arrivals.get(payment.name) ?? 0;
    if (arrived !== (word === 'sent' ? 1 : 0)) {
      this.wrong.push(`${this.nameOf(payment)}: told "${word}", but it has arrived ${arrived} times`);
    }
    payment.word = word;
    payment.isPromised = false;
  }

  private nameOf = ({ name, faults }: Payment) => `${name} (${faults.join(', ')})`;

  judge(): string[] {
    const wrong = this.payments.flatMap((payment) => {
      const arrived = this.arrivals.get(payment.name) ?? 0;
      const isRight = arrived === (payment.isGivenUp ? 0 : 1);
      return isRight ? [] : `${this.nameOf(payment)}: paid ${arrived} times, and the last word was "${payment.word}"`;
    });
    this.rig.listAll();
    const left = this.rig.store.keys().map((key) => `${key} is still there`);
    const pending = this.senders
      .flatMap((sender) => this.rig.recordsOf(sender))
      .filter(({ status }) => status === 'pending');
    return [...this.wrong, ...wrong, ...left, ...pending.map(({ id }) => `${id} stays pending`)];
  }
}
