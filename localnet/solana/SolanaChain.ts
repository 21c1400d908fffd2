import { randomBytes } from 'node:crypto';
import { base58 } from '@scure/base';
import { type Address, type EncodedAccount, type Instruction, lamports, type Transaction } from '@solana/kit';
import {
  getNonceDecoder,
  getNonceEncoder,
  getNonceSize,
  NonceState,
  NonceVersion,
  SYSTEM_PROGRAM_ADDRESS,
} from '@solana-program/system';
import type { LiteSVM } from 'litesvm';
import { stateOf } from '../service';
import type { NetworkName, World } from '../world';
import { createMachine, errorOf, type TransactionError } from './machine';
import { type Payer, signedBy, treasury, unsignedTransaction } from './payers';
import { LISTED_DECIMALS, listedTokens, place, placeMint, readMint, readTokenAccount } from './tokens';
import { messageOf, type Step, signatureOf, stepsOf } from './wire';

/** So many slots a block hash is good for. */
export const HASH_LIFE = 150;
/** So many slots later a block is final. */
export const FINALITY = 32;
/** No node is further behind. */
export const MOST_LAG = 300;
/** Bytes of a lookup table before its addresses. */
const TABLE_HEAD = 56;
const ADVANCE_NONCE = 4;

export interface Holder {
  lamports: bigint;
  /** Of a token account. */
  token: { owner: Address; mint: Address; amount: bigint; decimals: number } | null;
}

export interface Outcome {
  err: TransactionError | null;
  logs: string[];
}

export interface Landed extends Outcome {
  transaction: Transaction;
  signature: string;
  slot: number;
  /** Unix seconds. */
  time: number;
  fee: bigint;
  steps: (Step & { inner: Step[] })[];
  /** Every account that it names, the fee payer first. */
  before: Map<Address, Holder>;
  after: Map<Address, Holder>;
}

const emptyAccount = {
  data: new Uint8Array(),
  space: 0n,
  executable: false,
  programAddress: SYSTEM_PROGRAM_ADDRESS,
};

const newHash = () => base58.encode(randomBytes(32));

/** One Solana network: the real virtual machine, with the slots, block hashes and history of a node around it. */
export class SolanaChain {
  slot = 1;
  /** By signature, oldest first. */
  readonly landed = new Map<string, Landed>();
  readonly listeners = new Set<(landed: Landed) => void>();
  /** The next transaction that is sent over RPC is taken without a simulation. */
  skipsPreflight = false;
  private hashes = [newHash()];
  /** What accounts were before they changed, for as long as a question may be answered by that. Oldest first. */
  private changes: { slot: number; before: EncodedAccount[] }[] = [];
  private started: LiteSVM | undefined;

  constructor(
    readonly network: NetworkName,
    private readonly now: () => number,
  ) {}

  /** Made at first use: most worlds never ask the test network. */
  get machine(): LiteSVM {
    if (!this.started) {
      const machine = createMachine();
      machine.setAccount({ ...emptyAccount, address: treasury.address, lamports: lamports(10n ** 18n) });
      for (const { address } of listedTokens[this.network])
        placeMint(machine, address, treasury.address, LISTED_DECIMALS);
      this.started = machine;
    }
    return this.started;
  }

  get blockhash(): string {
    return this.hashes.at(-1)!;
  }

  /** Those that are good at a slot, oldest first. */
  hashesAt(slot: number): string[] {
    const end = Math.max(1, this.hashes.length - this.slot + slot);
    return this.hashes.slice(Math.max(0, end - HASH_LIFE), end);
  }

  passSlots(count = 1): void {
    const kept = HASH_LIFE + MOST_LAG;
    this.slot += count;
    this.hashes = [...this.hashes, ...Array.from({ length: Math.min(count, kept) }, newHash)].slice(-kept);
    this.changes = this.changes.filter(({ slot }) => slot > this.slot - FINALITY);
  }

  /** Answers a question by the accounts as they were at a slot, or `FINALITY` slots ago if that is later. */
  asAt<Answer>(slot: number, answer: () => Answer): Answer {
    const undone = this.changes.filter((change) => change.slot > slot).flatMap(({ before }) => before);
    const now = undone.map(({ address }) => this.accountAt(address));
    // An account that changed twice is put back to what it was before the first change.
    for (const account of undone.reverse()) this.machine.setAccount(account);
    try {
      return answer();
    } finally {
      for (const account of now) this.machine.setAccount(account);
    }
  }

  balance(address: string): bigint {
    return this.machine.getBalance(address as Address) ?? 0n;
  }

  /** Those that name the account, newest first. With `before`, only what is older than that signature. */
  historyOf(address: string, before?: string | null): Landed[] {
    const all = [...this.landed.values()].reverse();
    const end = before ? all.findIndex(({ signature }) => signature === before) : -1;
    return before && end < 0 ? [] : all.slice(end + 1).filter(({ after }) => after.has(address as Address));
  }

  statusOf(signature: string, slot = this.slot) {
    const landed = this.landed.get(signature);
    const age = slot - (landed?.slot ?? Number.POSITIVE_INFINITY);
    if (!landed || age < 0) return null;
    const isFinal = age >= FINALITY;
    const confirmationStatus = isFinal ? 'finalized' : age > 0 ? 'confirmed' : 'processed';
    return { slot: landed.slot, confirmations: isFinal ? null : age, err: landed.err, confirmationStatus };
  }

  /** Changes nothing, and looks at no signature. */
  simulate(transaction: Transaction, { anyHash = false, slot = this.slot } = {}): Outcome {
    const refusal = anyHash ? null : this.refusalOf(transaction, slot);
    if (refusal) return { err: refusal, logs: [] };
    try {
      const result = this.asAt(slot, () => this.machine.withSigverify(false).simulateTransaction(transaction));
      return { err: 'err' in result ? errorOf(result) : null, logs: result.meta().logs() };
    } finally {
      this.machine.withSigverify(true);
    }
  }

  /** Runs a signed transaction. One that fails lands too, and costs its fee; null for one that couldn't even pay that. */
  execute(transaction: Transaction): Landed | null {
    if (this.refusalOf(transaction)) return null;
    const keys = this.keysOf(transaction);
    const before = this.holders(keys);
    const accounts = keys.map((address) => this.accountAt(address)).filter(({ executable }) => !executable);
    const result = this.machine.sendTransaction(transaction);
    const after = this.holders(keys);
    const total = (holders: typeof after) => [...holders.values()].reduce((sum, one) => sum + one.lamports, 0n);
    const fee = total(before) - total(after);
    if (fee === 0n) return null;
    this.changes.push({ slot: this.slot, before: accounts });

    const [err, meta] = 'err' in result ? [errorOf(result), result.meta()] : [null, result];
    const inner = meta.innerInstructions();
    const steps = stepsOf(transaction, keys).map((step, index) => ({
      ...step,
      inner: (inner[index] ?? []).map((one) => {
        const call = one.instruction();
        const accounts = [...call.accounts()].map((account) => keys[account]!);
        return { programId: keys[call.programIdIndex()]!, accounts, data: Buffer.from(call.data()) };
      }),
    }));
    const signature = signatureOf(transaction);
    const landed = {
      transaction,
      signature,
      slot: this.slot,
      time: this.now(),
      fee,
      err,
      logs: meta.logs(),
      steps,
      before,
      after,
    };
    this.landed.set(signature, landed);
    for (const listener of this.listeners) listener(landed);
    return landed;
  }

  /** In a slot of its own, so that it is never the same transaction as the one before. */
  act(payer: Payer, ...instructions: Instruction[]): Landed | null {
    this.passSlots();
    return this.execute(signedBy(payer, unsignedTransaction(payer.address, this.blockhash, instructions)));
  }

  /** Puts an account with a durable nonce on the chain. */
  openNonce({ address: authority }: Payer): Address {
    const [address, blockhash] = [newHash() as Address, newHash() as Address];
    const nonce = { version: NonceVersion.Current, state: NonceState.Initialized, lamportsPerSignature: 5000 };
    const data = getNonceEncoder().encode({ ...nonce, authority, blockhash });
    place(this.machine, address, data, SYSTEM_PROGRAM_ADDRESS);
    return address;
  }

  nonceOf(address: Address): string | null {
    const account = this.machine.getAccount(address);
    const isNonce =
      account.exists && account.programAddress === SYSTEM_PROGRAM_ADDRESS && account.data.length === getNonceSize();
    return isNonce ? getNonceDecoder().decode(account.data).blockhash : null;
  }

  hasExpired(transaction: Transaction, slot = this.slot): boolean {
    const { lifetimeToken } = messageOf(transaction);
    const [first] = stepsOf(transaction);
    const nonceAccount =
      first?.programId === SYSTEM_PROGRAM_ADDRESS && first.data[0] === ADVANCE_NONCE && first.accounts[0];
    const isDurable = !!nonceAccount && this.nonceOf(nonceAccount) === lifetimeToken;
    return !isDurable && !this.hashesAt(slot).includes(lifetimeToken);
  }

  /** A node looks at the age first: a transaction that ran long ago is refused like one that never did. */
  private refusalOf(transaction: Transaction, slot = this.slot): TransactionError | null {
    if (this.hasExpired(transaction, slot)) return 'BlockhashNotFound';
    return this.statusOf(signatureOf(transaction), slot) ? 'AlreadyProcessed' : null;
  }

  private keysOf(transaction: Transaction): Address[] {
    const message = messageOf(transaction);
    const tables = (message.version === 0 && message.addressTableLookups) || [];
    const looked = (kind: 'writableIndexes' | 'readonlyIndexes') =>
      tables.flatMap((lookup) => {
        const table = this.machine.getAccount(lookup.lookupTableAddress);
        const keys = table.exists ? table.data.slice(TABLE_HEAD) : new Uint8Array();
        return lookup[kind].map((index) => keys.slice(index * 32, index * 32 + 32)).filter((key) => key.length === 32);
      });
    const keys = [...looked('writableIndexes'), ...looked('readonlyIndexes')];
    return [...message.staticAccounts, ...keys.map((key) => base58.encode(key) as Address)];
  }

  /** One that doesn't exist is empty: put back, it is gone again. */
  private accountAt(address: Address): EncodedAccount {
    const account = this.machine.getAccount(address);
    return account.exists ? account : { ...emptyAccount, address, lamports: lamports(0n) };
  }

  private holders(keys: Address[]): Map<Address, Holder> {
    const holder = (address: Address): Holder => {
      const token = readTokenAccount(this.machine, address);
      const decimals = (token && readMint(this.machine, token.mint)?.decimals) ?? 0;
      const lamports = this.balance(address);
      return { lamports, token: token && { owner: token.owner, mint: token.mint, amount: token.amount, decimals } };
    };
    return new Map(keys.map((address) => [address, holder(address)]));
  }
}

const chains = {
  name: 'solanaChains',
  state: ({ now }: World) => ({ mainnet: new SolanaChain('mainnet', now), testnet: new SolanaChain('testnet', now) }),
};

/** The test network's Solana is "devnet". */
export const solanaChain = (world: World, network: NetworkName = 'mainnet'): SolanaChain =>
  stateOf(world, chains)[network];
