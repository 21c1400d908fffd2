import { concatBytes } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import * as field from './fields';
import type { LedgerDataRequest } from './LedgerClient.types';

const APP_DATA = 0x54b58535;
const MAX_DOMAIN = 126;

/** What the device is sent, the cell that it builds from that, and the 44 bytes that it signs. */
export function dataRequest({ timestamp, address, domain, data, ext }: LedgerDataRequest) {
  if (!address && domain === undefined) throw new Error('Data needs an address or a domain');
  if (domain !== undefined && !field.isPrintable(domain, MAX_DOMAIN)) {
    throw new Error(`A domain has at most ${MAX_DOMAIN} printable ASCII characters`);
  }

  const head = concatBytes(field.uint(APP_DATA, 4), field.uint(timestamp, 8));
  const request = concatBytes(
    head,
    field.optional(address, field.address),
    field.optional(domain, (text) => field.counted(field.text(text))),
    field.reference(data),
    field.optional(ext, field.reference),
  );

  const builder = beginCell().storeBit(!!address);
  if (address) builder.storeAddress(address);
  const cell = builder
    .storeMaybeRef(domain === undefined ? null : domainCell(domain))
    .storeRef(data)
    .storeMaybeRef(ext ?? null)
    .endCell();
  return { request, cell, signed: concatBytes(head, cell.hash()) };
}

/** The parts from last to first, each with a zero byte behind it. */
const domainCell = (domain: string): Cell =>
  beginCell()
    .storeBytes(field.text(`${domain.split('.').reverse().join('\0')}\0`))
    .endCell();
