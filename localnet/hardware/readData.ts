/*
 * Reads a request to sign data into a screen and the message for the key. The hash covers a cell
 * built from the address, the domain and the references to data and extension. Schema and
 * timestamp stay outside that cell and are put before its hash in the message.
 */
import { concatBytes, toBase64, utf8 } from '@/ton/bytes';
import { addressBits, byteBits, cellOf, presenceBit } from './cells';
import { Reader } from './Reader';
import type { Line, Signing } from './signing';
import { Status } from './status';

const APPLICATION_DATA = 0x54b58535;

export function readData(request: Uint8Array): Signing {
  const reader: Reader = new Reader(request, Status.unreadableData);
  reader.check(reader.number(4) === APPLICATION_DATA);
  reader.bytes(8);
  const address = reader.optional(() => reader.address());
  const domain = reader.optional(() => reader.printable(reader.number(1)));
  const data = reader.reference();
  const extension = reader.optional(() => reader.reference());
  reader.end();
  // Without a domain there must be an address. Each domain part gains a zero byte, so 126
  // characters become 127 bytes, the most whole bytes a cell's 1023 bits hold.
  reader.check(domain === null ? address : domain.length <= 126);

  const bits = [address ? `1${addressBits(address)}` : '0', presenceBit(domain), presenceBit(extension)];
  const { hash } = cellOf(bits, domain === null ? null : domainCell(domain), data, extension);

  const lines: Line[] = [];
  if (address) lines.push(['Contract address', address.toString()]);
  if (domain !== null) lines.push(['App domain', domain]);
  lines.push(['Data hash', toBase64(data.hash)]);
  if (extension) lines.push(['Extension hash', toBase64(extension.hash)]);
  const schemaAndTimestamp = request.subarray(0, 12);
  return { hash, message: concatBytes(schemaAndTimestamp, hash), screen: { title: 'Sign data', lines } };
}

function domainCell(domain: string) {
  const parts = domain.split('.').reverse();
  return cellOf(parts.map((part) => byteBits(utf8.encode(`${part}\0`))));
}
