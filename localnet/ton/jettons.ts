import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { internal, type Message } from '@/ton/tlb/message';
import { contractAddress } from './account';
import { type AccountState, type Chain, NO_METHOD } from './chain';
import { contractCode } from './codes';
import { contentLink, type JettonContent, readContent, writeContent } from './jettonContent';
import { isScripted } from './scripted';
import { addressIn, addressItem } from './stack';
import { pay, treasury } from './treasury';

export interface JettonMaster {
  content: JettonContent;
  /** Where the content is published; null if it stands on the chain itself. */
  link: string | null;
  supply: bigint;
  mintable: boolean;
  admin: Address | null;
}

/** A jetton wallet that its master confirms. */
export interface JettonHolding {
  wallet: Address;
  master: Address;
  owner: Address;
  balance: bigint;
}

const ATTACHED = 200_000_000n;
const FORWARDED = 50_000_000n;

/** Puts a jetton master on the chain with the next block; the treasury may mint. */
export function createJetton(chain: Chain, content: JettonContent, address?: Address): Address {
  const code = contractCode('jettonMinter');
  const data = beginCell()
    .storeCoins(0)
    .storeAddress(treasury)
    .storeRef(writeContent(content))
    .storeRef(contractCode('jettonWallet'))
    .endCell();
  const master = address ?? contractAddress(code, data);
  // The same jetton twice is one: its supply and its history stay.
  if (chain.account(master).type !== 'active') chain.put({ address: master, code, data, balance: 10n ** 9n });
  return master;
}

interface MintNotice {
  comment?: string;
  /** Whom the notice names: whoever may mint can name anybody. */
  sender?: Address;
}

/** What tells a jetton wallet that tokens have come. It believes its master, and the same jetton's other wallets. */
export const arrivalOf = (amount: bigint, { comment, sender = treasury }: MintNotice): Cell =>
  beginCell()
    .storeUint(0x178d4519, 32)
    .storeUint(0, 64)
    .storeCoins(amount)
    .storeAddress(sender)
    .storeAddress(treasury)
    .storeCoins(comment ? 1 : 0)
    .storeMaybeRef(comment ? commentBody(comment) : null)
    .endCell();

/** Mints to an owner, through the master's own code. */
export function mint(chain: Chain, master: Address, owner: Address, amount: bigint, notice: MintNotice = {}): void {
  const body = beginCell()
    .storeUint(21, 32)
    .storeUint(0, 64)
    .storeAddress(owner)
    .storeCoins(FORWARDED)
    .storeRef(arrivalOf(amount, notice))
    .endCell();
  pay(chain, { to: master, value: ATTACHED, bounce: true, body });
}

interface JettonTransfer {
  /** The sender's jetton wallet. */
  wallet: Address;
  from: Address;
  to: Address;
  amount: bigint;
  comment?: string;
  /** Nanotons that travel along, 0.1 REZA if absent. What is left comes back. */
  value?: bigint;
}

/** What an owner sends to pass jettons on. */
export const jettonTransfer = ({ wallet, from, to, amount, comment, value = 100_000_000n }: JettonTransfer): Message =>
  internal({
    to: wallet,
    value,
    body: beginCell()
      .storeUint(0x0f8a7ea5, 32)
      .storeUint(0, 64)
      .storeCoins(amount)
      .storeAddress(to)
      .storeAddress(from)
      .storeBit(0)
      .storeCoins(comment ? 1 : 0)
      .storeMaybeRef(comment ? commentBody(comment) : null)
      .endCell(),
  });

/** The state with which an owner's jetton wallet is deployed. */
export function jettonWalletInit(master: Address, owner: Address) {
  const code = contractCode('jettonWallet');
  return { code, data: beginCell().storeCoins(0).storeAddress(owner).storeAddress(master).storeRef(code).endCell() };
}

/** Leaves the owner's wallet empty and says that a share of the jetton waits there to be claimed. */
export function leaveUnclaimed(chain: Chain, master: Address, owner: Address): Address {
  const { code, data } = jettonWalletInit(master, owner);
  const wallet = contractAddress(code, data);
  chain.script(wallet, { methods: { is_claimed: () => [{ type: 'int', value: 0n }] } });
  mint(chain, master, owner, 0n);
  return wallet;
}

/** A contract that stays as it is goes on giving the same answer. */
function remembered<T>(read: (chain: Chain, address: Address, seqno?: number) => T): typeof read {
  const answers = new WeakMap<AccountState, T>();
  return (chain, address, seqno) => {
    const state = chain.account(address, seqno);
    if (!answers.has(state)) answers.set(state, read(chain, address, seqno));
    return answers.get(state)!;
  };
}

/** Null when no jetton master stands at the address. */
export const readMaster = remembered((chain, master, seqno): JettonMaster | null => {
  const { exitCode, stack } = chain.run(master, 'get_jetton_data', [], seqno);
  const [supply, mintable, admin, content] = stack;
  if (exitCode > 1 || supply?.type !== 'int' || mintable?.type !== 'int') return null;
  if (admin?.type !== 'slice' || content?.type !== 'cell') return null;
  try {
    return {
      supply: supply.value,
      mintable: mintable.value !== 0n,
      admin: admin.cell.beginParse().loadMaybeAddress(),
      content: readContent(content.cell),
      link: contentLink(content.cell),
    };
  } catch {
    // Anybody can put a contract on the chain whose cells make no sense.
    return null;
  }
});

/** Where the master says that the owner's jettons are. */
export function walletOf(chain: Chain, master: Address, owner: Address, seqno?: number): Address | null {
  const { exitCode, stack } = chain.run(master, 'get_wallet_address', [addressItem(owner)], seqno);
  return exitCode <= 1 ? addressIn(stack[0]) : null;
}

/** The jettons of a wallet contract, if its master confirms it. */
export function readWallet(chain: Chain, wallet: Address, seqno?: number): JettonHolding | null {
  const { exitCode, stack } = chain.run(wallet, 'get_wallet_data', [], seqno);
  const [balance, ownerItem, masterItem] = stack;
  if (exitCode > 1 || balance?.type !== 'int') return null;
  const owner = addressIn(ownerItem);
  const master = addressIn(masterItem);
  if (!owner || !master || !walletOf(chain, master, owner, seqno)?.equals(wallet)) return null;
  return { wallet, master, owner, balance: balance.value };
}

/** Null when no jetton wallet stands at the address. */
const readBalance = remembered((chain, wallet, seqno): bigint | null => {
  const { exitCode, stack } = chain.run(wallet, 'get_wallet_data', [], seqno);
  return exitCode <= 1 && stack[0]?.type === 'int' ? stack[0].value : null;
});

interface Index {
  /** How many of the chain's contracts were looked at. */
  seen: number;
  masters: Address[];
  /** Codes without the get-methods of a master, by hash. */
  others: Set<string>;
  /** By master and owner: a master never names another wallet for the same owner. */
  wallets: Map<string, Address | null>;
}

/** Kept beside the chain, and gone with it. */
const indexes = new WeakMap<Chain, Index>();

function indexOf(chain: Chain): Index {
  const index: Index = indexes.get(chain) ?? { seen: 0, masters: [], others: new Set(), wallets: new Map() };
  indexes.set(chain, index);
  for (; index.seen < chain.contracts.length; index.seen++) {
    const address = chain.contracts[index.seen]!;
    const { code } = chain.account(address);
    const hash = code && toHex(code.hash());
    if (!hash || index.others.has(hash)) continue;
    if (readMaster(chain, address)) index.masters.push(address);
    // Neither a master's code with data that makes no sense, nor the scripted code, says anything of the next contract with it.
    else if (!isScripted(code) && chain.run(address, 'get_jetton_data', []).exitCode === NO_METHOD)
      index.others.add(hash);
  }
  return index;
}

export const mastersOf = (chain: Chain): readonly Address[] => indexOf(chain).masters;

/** The jetton wallets of an owner at a block, as far as they exist, those with a balance of 0 included. */
export function jettonsOf(chain: Chain, owner: Address, seqno?: number): JettonHolding[] {
  const { masters, wallets } = indexOf(chain);
  const holdings: JettonHolding[] = [];
  for (const master of masters) {
    const key = `${master.toRawString()} ${owner.toRawString()}`;
    if (!wallets.has(key)) wallets.set(key, walletOf(chain, master, owner));
    const wallet = wallets.get(key);
    if (!wallet || chain.account(wallet, seqno).type !== 'active') continue;
    const balance = readBalance(chain, wallet, seqno);
    if (balance !== null) holdings.push({ wallet, master, owner, balance });
  }
  return holdings;
}
