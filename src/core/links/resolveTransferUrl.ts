import { Address, type FriendlyAddress, parseAddress, parseFriendlyAddress } from '@/ton/address';
import { fromBase64 } from '@/ton/bytes';
import { readBoc } from '@/ton/cell/boc';
import type { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import type { SearchParams } from './campaign';
import type { ResolvedUrl, ResolveUrlError, TransferKind } from './resolvedUrl';

export interface ParsedLink {
  /** As it stands in the link, not decoded. */
  path: string;
  query: SearchParams;
}

interface Fields {
  comment: string | null;
  amount: bigint | null;
  payload: Cell | null;
  stateInit: Cell | null;
  jettonMaster: Address | null;
  feeAmount: bigint | null;
  forwardAmount: bigint | null;
  expiresAt?: number;
}

/** How each key is read, and the error when that raises. */
const readings = new Map<string, [read: (value: string, isJetton: boolean) => Partial<Fields>, ResolveUrlError]>([
  ['amount', [(value, isJetton) => ({ amount: readAmount(value, isJetton) }), 'InvalidAmount']],
  ['bin', [(value) => ({ payload: readCell(value) }), 'InvalidPayload']],
  ['init', [(value) => ({ stateInit: readCell(value) }), 'InvalidStateInit']],
  ['jetton', [(value) => ({ jettonMaster: Address.parseFriendly(value).address }), 'InvalidJetton']],
  ['fee-amount', [(value) => ({ feeAmount: readCoins(value) }), 'InvalidJettonFee']],
  ['forward-amount', [(value) => ({ forwardAmount: readCoins(value) }), 'InvalidJettonForward']],
  ['exp', [(value) => ({ expiresAt: readSeconds(value) }), 'InvalidExpiresAt']],
]);

/** Reads a request for TON or a jetton, to the address or name that ends the path. */
export function resolveTransferUrl({ path, query }: ParsedLink): ResolvedUrl<TransferKind | 'error'> {
  const text = path.replace(/^\/(transfer|TRANSFER)\//, '').replace(/^\/|\/$/g, '');
  // Addresses have these three, and some who make links escape them.
  const target = readTarget(text.replace(/%(2B|2F|3A)/gi, decodeURIComponent));
  if (!target) return { type: 'error', error: 'InvalidAddress' };
  const fields = readFields(query);
  if (typeof fields === 'string') return { type: 'error', error: fields };

  const { jettonMaster, feeAmount, forwardAmount, stateInit, ...request } = fields;
  if (!jettonMaster) {
    const ofTon = { ...request, stateInit };
    return 'domain' in target
      ? { type: 'domain-transfer', ...target, ...ofTon }
      : { type: 'transaction', ...target, ...ofTon };
  }
  if (feeAmount && forwardAmount && feeAmount < forwardAmount) return { type: 'error', error: 'InvalidJettonAmounts' };
  const ofJetton = { ...request, jettonMaster, feeAmount, forwardAmount };
  return 'domain' in target
    ? { type: 'domain-jetton-transfer', ...target, ...ofJetton }
    : { type: 'jetton-transaction', ...target, ...ofJetton };
}

function readTarget(text: string): FriendlyAddress | { domain: string } | null {
  // As it is registered: a thief's aiice.ton would read like alice.ton with a capital "I".
  const domain = text.toLowerCase();
  if (domain.endsWith('.ton')) return { domain };
  const address = parseAddress(text);
  return address && (parseFriendlyAddress(text) ?? { address, isBounceable: true, isTestOnly: false });
}

/** Keys count in any case and in their order: the first that doesn't read gives its error. */
function readFields(query: SearchParams): Fields | ResolveUrlError {
  const entries = Object.entries(query).map(([key, value]) => [key.toLowerCase(), value] as const);
  const isJetton = entries.some(([key, value]) => key === 'jetton' && value);
  const fields: Fields = {
    comment: null,
    amount: null,
    payload: null,
    stateInit: null,
    jettonMaster: null,
    feeAmount: null,
    forwardAmount: null,
  };
  for (const [key, value] of entries) {
    if (key === 'text') fields.comment = value;
    const reading = readings.get(key);
    // A shop's template may write keys that it has nothing for. An empty amount is 0.
    if (!reading || (!value && !key.endsWith('amount'))) continue;
    const [read, error] = reading;
    try {
      Object.assign(fields, read(value, isJetton));
    } catch {
      return error;
    }
  }
  return fields;
}

/** A query reads "+" as a blank, and not every link escapes it. */
export const restoreBase64 = (value: string): string => value.replaceAll(' ', '+');

/** The first root of a bag of cells in Base64. Raises for anything else. */
export function readCell(value: string): Cell {
  const [root] = readBoc(fromBase64(restoreBase64(value)));
  if (!root) throw new Error('No cell');
  return root;
}

/** Amounts are in smallest units. One with a point was meant otherwise, and is left to the user. */
function readAmount(value: string, isJetton: boolean): bigint {
  if (value.includes('.')) return 0n;
  if (!isJetton) return readCoins(value);
  const [, whole, fraction = ''] = /^(\d*)(?:,(\d{0,9}))?$/.exec(value.replaceAll(' ', '')) ?? [];
  if (whole === undefined || value.trim() === ',') throw new Error('Invalid amount');
  return toNano(`${readCoins(whole)}.${fraction}`);
}

const COINS_LIMIT = 2n ** 120n;
const COINS_DIGITS = `${COINS_LIMIT}`.length;

/** A whole number that the chain can hold as an amount; 0 for none. `BigInt` alone also takes "-1" and "0x10". */
function readCoins(value: string): bigint {
  const digits = value.trim().replace(/^0+/, '');
  // The length comes first: converting takes time that grows faster than it.
  if (digits.length > COINS_DIGITS || !/^\d*$/.test(digits) || BigInt(digits) >= COINS_LIMIT) {
    throw new Error('Invalid amount');
  }
  return BigInt(digits);
}

/** The integer that leads the text. Raises when there is none, or none that a number holds exactly. */
export function readSeconds(value: string): number {
  const seconds = Number.parseInt(value, 10);
  if (!Number.isSafeInteger(seconds)) throw new Error('Invalid time');
  return seconds;
}
