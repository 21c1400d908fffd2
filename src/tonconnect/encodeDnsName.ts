import punycode from 'punycode/punycode.js';
import { utf8 } from '@/ton/bytes';

const LONGEST_LABEL = 63;
const LONGEST_NAME = 126;

/** A domain in the inner form of TON DNS: its labels from the last to the first, each ended by a zero byte. */
export function encodeDnsName(domain: string): Uint8Array {
  if (!domain) throw new Error('Domain must be non-empty');
  const name = domain.toLowerCase().replace(/\.$/, '');
  const labels = name ? name.split('.').map(asciiLabel) : [''];
  const bytes = utf8.encode(`${labels.reverse().join('\0')}\0`);
  if (bytes.length > LONGEST_NAME) {
    throw new Error(`Encoded name is ${bytes.length} bytes; TEP-81 allows at most ${LONGEST_NAME}`);
  }
  return bytes;
}

function asciiLabel(label: string): string {
  if (!label) throw new Error('Empty label ("..") not allowed');
  const ascii = punycode.toASCII(label);
  if (ascii.length > LONGEST_LABEL || [...ascii].some((letter) => letter <= ' ')) {
    throw new Error(`Invalid label "${label}"`);
  }
  return ascii;
}
