/*
 * Turns the bytes of a transfer into the hash that the wallet's key signs and the lines that its
 * owner sees. The fields are read in wire order, then the internal message and the signed cell
 * around it are built again from them. A body arrives only as a hash and depth; a hint lets the
 * device rebuild it, compare the hashes and show its contents. Without a usable hint the transfer
 * is blind and needs the switch for that.
 */
import { equalBytes, toBase64, utf8 } from '@/ton/bytes';
import { fromNano } from '@/ton/coins';
import { addressBits, bitsOf, byteBits, cellOf, coinBits, presenceBit } from './cells';
import { Reader, type Reference } from './Reader';
import type { Line, Signing } from './signing';
import { Failure, Status } from './status';

const WALLET_ID = 698983191;
const SEND_ALL = 128;

interface Settings {
  version: string;
  blindSigning: boolean;
}

/** The body that a hint describes. */
interface Hinted {
  body: Reference;
  title: string;
  recipientLabel: string;
  lines: Line[];
}

export function readTransfer(request: Uint8Array, { version, blindSigning }: Settings): Signing {
  const reader: Reader = new Reader(request, Status.unreadableTransfer);
  const hasOwnWallet = reader.flag();
  const walletId = hasOwnWallet ? reader.number(4) : WALLET_ID;
  const hasOperation = hasOwnWallet ? reader.flag() : true;
  // Here seqno comes before validUntil, but in the signed cell it comes after.
  const seqno = reader.number(4);
  const validUntil = reader.number(4);
  const value = reader.amount();
  const recipient = reader.address();
  const bounce = reader.flag();
  const sendMode = reader.number(1);
  const stateInit = reader.optional(() => reader.reference());
  const body = reader.optional(() => reader.reference());
  const hint = reader.optional(() => ({ kind: reader.number(4), bytes: reader.bytes(reader.number(2)) }));
  reader.end();
  reader.check(body || !hint);

  const hinted = hint && readHint(hint.kind, new Reader(hint.bytes, Status.unreadableTransfer), version);
  // Ties the lines on the screen to the body that is signed: a hint that differs in one byte gives
  // another hash and is refused.
  if (body && hinted) reader.check(equalBytes(body.hash, hinted.body.hash));
  const isBlind = body !== null && !hinted;
  if (isBlind && !blindSigning) throw new Failure(Status.blind);

  // The 105 zeros are the empty rest of the message header: 1 bit for extra currencies, 4 and 4
  // for two fees, 64 for the logical time and 32 for the creation time.
  const head = ['01', bounce ? '1' : '0', '0', '00', addressBits(recipient), coinBits(value), '0'.repeat(105)];
  // With a state init, 11 says that it is there and lies in a reference. References must follow
  // the order of their bits, state init before body.
  const message = cellOf([...head, stateInit ? '11' : '0', presenceBit(body)], stateInit, body);
  const operation = hasOperation ? bitsOf(0, 8) : '';
  const { hash } = cellOf(
    [bitsOf(walletId, 32), bitsOf(validUntil, 32), bitsOf(seqno, 32), operation, bitsOf(sendMode, 8)],
    message,
  );

  const lines: Line[] = [
    ['Amount', sendMode & SEND_ALL ? 'All your TON' : `${fromNano(value.value)} TON`],
    [hinted?.recipientLabel ?? 'To', recipient.toString({ bounceable: bounce })],
    ...(hinted?.lines ?? []),
  ];
  if (isBlind) lines.push(['Payload', toBase64(body.hash)], ['Warning', 'Blind signing: the payload is not verified']);
  return { hash, message: hash, screen: { title: isBlind ? 'Transaction' : (hinted?.title ?? 'Transfer'), lines } };
}

/** Null for a kind that the device doesn't know. */
function readHint(kind: number, reader: Reader, version: string): Hinted | null {
  // An unknown kind leads to blind signing, not to an unreadable transfer.
  if (kind > 1) return null;
  const hinted = kind === 0 ? readComment(reader) : readJettonTransfer(reader, version);
  reader.end();
  return hinted;
}

function readComment(reader: Reader): Hinted {
  // With the 32 zero bits before it, a text of 120 bytes takes 992 bits and still fits one cell of
  // 1023.
  reader.check(reader.left <= 120);
  const text = reader.printable(reader.left);
  const body = cellOf([bitsOf(0, 32), byteBits(utf8.encode(text))]);
  return { body, title: 'Transfer', recipientLabel: 'To', lines: [['Comment', text]] };
}

function readJettonTransfer(reader: Reader, version: string): Hinted {
  // This device has no list of jettons, so the bit that names one of it fails.
  const queryId = reader.optional(() => reader.big(8)) ?? 0n;
  const amount = reader.amount();
  const newOwner = reader.address();
  const excessTo = reader.address();
  const customPayload = reader.optional(() => reader.reference());
  const forwarded = reader.amount();
  const forwardPayload = reader.optional(() => reader.reference());

  // These versions keep only the low 62 bits: 0x4000000000000001 is hashed as 1, so a body with
  // the full id no longer matches.
  const losesTopBits = version === '2.7.0' || version === '2.8.0';
  const bits = [
    bitsOf(0x0f8a7ea5, 32),
    bitsOf(losesTopBits ? BigInt.asUintN(62, queryId) : queryId, 64),
    coinBits(amount),
    addressBits(newOwner),
    addressBits(excessTo),
    presenceBit(customPayload),
    coinBits(forwarded),
    presenceBit(forwardPayload),
  ];
  return {
    body: cellOf(bits, customPayload, forwardPayload),
    title: 'Transfer jetton',
    recipientLabel: 'Jetton wallet',
    lines: [
      ['Jetton units', `${amount.value}`],
      ['Send jetton to', newOwner.toString({ bounceable: false })],
    ],
  };
}
