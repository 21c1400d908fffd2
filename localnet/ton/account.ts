import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import type { Slice } from '@/ton/cell/Slice';
import { type ExtraCurrency, loadCurrencies, storeCurrencies } from '@/ton/tlb/currency';
import { storeStateInit } from '@/ton/tlb/stateInit';
import type { AccountState } from './chain';

export interface NewAccount {
  address: Address;
  balance?: bigint;
  currencies?: ExtraCurrency;
  code?: Cell;
  data?: Cell;
  /** Unix seconds from which it pays for storage. 0 means from its first transaction. */
  lastPaid?: number;
  last?: AccountState['last'];
}

/** An account as the node keeps it, with the layout that the emulator reads. */
export function writeAccount({ address, balance = 0n, currencies, code, data, lastPaid = 0, last }: NewAccount): Cell {
  const account = beginCell().storeBit(1).storeAddress(address);
  // Cells, bits and public cells in use: the emulator counts them anew at the first transaction.
  account.storeUint(0, 9).storeUint(lastPaid, 32).storeBit(0);
  account
    // Where its last transaction ended, which is after it began.
    .storeUint(last ? last.lt + 1n : 0, 64)
    .storeWritable(storeCurrencies({ coins: balance, extracurrency: currencies ?? {} }));
  if (code || data)
    account
      .storeUint(0b100, 3)
      .storeMaybeRef(code ?? null)
      .storeMaybeRef(data ?? null)
      .storeBit(0);
  else account.storeUint(0, 2);
  return beginCell()
    .storeRef(account.endCell())
    .storeBytes(last?.hash ?? new Uint8Array(32))
    .storeUint(last?.lt ?? 0, 64)
    .endCell();
}

/** What the emulator takes for an address that nothing was ever sent to. */
export const missingAccount = beginCell()
  .storeRef(beginCell().storeBit(0).endCell())
  .storeUint(0, 256)
  .storeUint(0, 64)
  .endCell()
  .toBase64();

export function readAccount(address: Address, shard: Cell): AccountState {
  const outer = shard.beginParse();
  const slice = outer.loadRef().beginParse();
  const hash = outer.loadBytes(32);
  const lt = outer.loadUintBig(64);
  const last = lt ? { lt, hash } : null;
  if (!slice.loadBit()) return { ...emptyState(address), last };

  slice.loadAddress();
  const cells = Number(slice.loadVarUint(3));
  const bits = Number(slice.loadVarUint(3));
  const publicCells = Number(slice.loadVarUint(3));
  const lastPaid = slice.loadUint(32);
  const duePayment = slice.loadBit() ? slice.loadCoins() : null;
  slice.skip(64);
  return {
    ...emptyState(address),
    last,
    storage: { cells, bits, publicCells, lastPaid, duePayment },
    ...readBalance(slice),
    ...readStatus(slice),
  };
}

function readBalance(slice: Slice) {
  const { coins, extracurrency } = loadCurrencies(slice, Infinity);
  return { balance: coins, currencies: extracurrency };
}

function readStatus(slice: Slice): Partial<AccountState> {
  if (slice.loadBit()) {
    if (slice.loadBit()) slice.skip(5);
    if (slice.loadBit()) slice.skip(2);
    return { type: 'active', code: slice.loadMaybeRef(), data: slice.loadMaybeRef() };
  }
  return slice.loadBit() ? { type: 'frozen', stateHash: slice.loadBytes(32) } : { type: 'uninit' };
}

/** The address at which a contract begins that starts with this code and data. */
export const contractAddress = (code: Cell, data: Cell): Address =>
  new Address(0, beginCell().storeWritable(storeStateInit({ code, data })).endCell().hash());

export const emptyState = (address: Address): AccountState => ({
  address,
  type: 'uninit',
  balance: 0n,
  currencies: {},
  code: null,
  data: null,
  stateHash: null,
  last: null,
  storage: null,
});
