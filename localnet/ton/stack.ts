import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { TupleItem } from '@/ton/tlb/stack';

/** True is -1, as contracts have it. */
export const int = (value: number | bigint | boolean): TupleItem => ({
  type: 'int',
  value: value === true ? -1n : BigInt(value),
});

export const addressItem = (address: Address): TupleItem => ({
  type: 'slice',
  cell: beginCell().storeAddress(address).endCell(),
});

/** Anybody may hand over something that holds no address. */
export function addressIn(item: TupleItem | undefined): Address | null {
  try {
    return item?.type === 'slice' ? item.cell.beginParse().loadMaybeAddress() : null;
  } catch {
    return null;
  }
}
