import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from './address';
import { utf8 } from './bytes';
import type { Cell } from './cell/Cell';
import type { Slice } from './cell/Slice';
import type { TonClient4 } from './client/TonClient4';
import { ownerArgument, readJettonData } from './contracts/jetton';
import { bytes, ref } from './tlb/codecs';
import { Dictionary } from './tlb/dictionary';
import type { TupleItem, TupleReader } from './tlb/stack';

/** What a contract says of itself. Anybody can write one that names a well-known master: ask that master as well. */
export interface JettonWalletData {
  /** In base units. */
  balance: bigint;
  owner: Address;
  master: Address;
  address: Address;
}

export type JettonContentRef = { type: 'offchain'; link: string } | { type: 'onchain' };

export interface JettonMasterData {
  totalSupply: bigint;
  /** Whether more can be minted. The service spells it this way. */
  mintalbe: boolean;
  owner: Address | null;
  content: JettonContentRef;
}

type Reader = Pick<TonClient4, 'runMethod'>;

interface Question<Answer> {
  method: string;
  args?: TupleItem[];
  /** The types of all entries that the stack has to hold. What they are doesn't matter if absent. */
  stack?: TupleItem['type'][];
  read: (stack: TupleReader) => Answer | null;
}

const NO_SUCH_METHOD = 11;

/**
 * Null when the contract has no such method or answers something else, undefined when the node couldn't run it. Raises when
 * the request fails.
 */
async function run<Answer>(
  client: Reader,
  seqno: number,
  address: Address,
  { method, args, stack, read }: Question<Answer>,
): Promise<Answer | null | undefined> {
  const { exitCode, result, reader } = await client.runMethod(seqno, address, method, args);
  if (exitCode !== 0 && exitCode !== 1) return exitCode === NO_SUCH_METHOD ? null : undefined;
  if (stack && (result.length !== stack.length || result.some(({ type }, index) => type !== stack[index]))) return null;
  try {
    return read(reader);
  } catch {
    return null;
  }
}

/** For whoever can do without: null as well when the node couldn't run it. */
const ask = async <Answer>(...question: Parameters<typeof run<Answer>>): Promise<Answer | null> =>
  (await run(...question)) ?? null;

export const tryFetchJettonWallet = (
  client: Reader,
  seqno: number,
  wallet: Address,
): Promise<JettonWalletData | null | undefined> =>
  run(client, seqno, wallet, {
    method: 'get_wallet_data',
    stack: ['int', 'slice', 'slice', 'cell'],
    read: (stack) => ({
      balance: stack.readBigNumber(),
      owner: stack.readAddress(),
      master: stack.readAddress(),
      address: wallet,
    }),
  });

export const tryFetchJettonMaster = (
  client: Reader,
  seqno: number,
  master: Address,
): Promise<JettonMasterData | null> =>
  ask(client, seqno, master, {
    method: 'get_jetton_data',
    stack: ['int', 'int', 'slice', 'cell', 'cell'],
    read: (stack) => {
      const { totalSupply, mintable, adminAddress, content } = readJettonData(stack);
      return { totalSupply, mintalbe: mintable, owner: adminAddress, content: readContentRef(content) };
    },
  });

/** What a master says of itself on the chain, as far as it can be read. */
export interface OwnContent {
  name?: string;
  symbol?: string;
  decimals?: number;
}

/** Null for a master that says nothing there. */
export const tryFetchOwnContent = (client: Reader, seqno: number, master: Address): Promise<OwnContent | null> =>
  ask(client, seqno, master, {
    method: 'get_jetton_data',
    stack: ['int', 'int', 'slice', 'cell', 'cell'],
    read: (stack) => readOwnContent(readJettonData(stack).content),
  });

/** Where the master says that the jettons of `address` are. */
export const tryGetJettonWallet = (
  client: Reader,
  seqno: number,
  { master, address }: { master: Address; address: Address },
): Promise<Address | null | undefined> =>
  run(client, seqno, master, {
    method: 'get_wallet_address',
    args: [ownerArgument(address)],
    stack: ['slice'],
    read: (stack) => stack.readAddress(),
  });

/** False for the wallet of a mintless jetton whose owner has yet to claim a share. Null for all other jettons. */
export const tryFetchJettonWalletIsClaimed = (
  client: Reader,
  seqno: number,
  wallet: Address,
): Promise<boolean | null> =>
  ask(client, seqno, wallet, {
    method: 'is_claimed',
    read: (stack) => stack.readBigNumber() === 1n,
  });

/** Who an NFT says that it belongs to. Null for any other contract. */
export const tryGetNftOwner = (client: Reader, seqno: number, item: Address): Promise<Address | null> =>
  ask(client, seqno, item, {
    method: 'get_nft_data',
    stack: ['int', 'int', 'slice', 'slice', 'cell'],
    read: (stack) => {
      stack.skip(3);
      return stack.readAddressOpt();
    },
  });

export function readOwnContent(cell: Cell): OwnContent | null {
  const slice = cell.beginParse();
  if (slice.loadUint(8) !== 0) return null;
  const entries = Dictionary.load(slice, bytes(32), ref);
  const fieldOf = (name: string) => entries.get(sha256(utf8.encode(name)));
  const textOf = (name: string) => {
    const text = fieldOf(name)?.beginParse();
    return text && text.remainingBits >= 8 && text.loadUint(8) === 0 ? text.loadStringTail() : undefined;
  };
  const digits = textOf('decimals');
  // Some write it in a way of their own, and with a "uri" it may stand there. Who says nothing at all has nine.
  const isSilent = !fieldOf('decimals') && !fieldOf('uri');
  const decimals = digits && /^\d{1,2}$/.test(digits) ? Number(digits) : isSilent ? 9 : undefined;
  return { name: textOf('name'), symbol: textOf('symbol'), decimals };
}

function readContentRef(content: Cell): JettonContentRef {
  const slice = content.beginParse();
  const tag = slice.loadUint(8);
  if (tag === 0) return { type: 'onchain' };
  if (tag !== 1) throw new Error('Unsupported');
  const rest = slice.remainingRefs > 0 ? loadText(slice.loadRef().beginParse()) : '';
  return { type: 'offchain', link: loadText(slice) + rest };
}

const loadText = (slice: Slice): string => utf8.decode(slice.loadBytes(slice.remainingBits >> 3));
