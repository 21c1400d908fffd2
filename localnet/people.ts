import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { fromHex, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { type KeyPair, keyPairFromSeed } from '@/ton/keys/sign';
import { external, type Message, storeMessage } from '@/ton/tlb/message';
import { WalletContractV1R1, WalletContractV3R2, WalletContractV4 } from '@/ton/wallets/classic';
import { WalletContractV5R1 } from '@/ton/wallets/v5r1/WalletContractV5R1';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import { sampleSeed } from './sample';
import type { Chain } from './ton/chain';

/** Somebody's wallet, with the keys to use it. */
export interface Person {
  wallet: WalletContract;
  keys: KeyPair;
}

const sampleKeys = keyPairFromSeed(fromHex(sampleSeed));
const owner = { workchain: 0, publicKey: sampleKeys.publicKey };

/** The wallets that the sample phrase opens. */
export const sampleWallets = {
  v5R1: { keys: sampleKeys, wallet: WalletContractV5R1.create(owner) },
  v5R1Testnet: { keys: sampleKeys, wallet: WalletContractV5R1.create({ ...owner, walletId: { networkGlobalId: -3 } }) },
  v4R2: { keys: sampleKeys, wallet: WalletContractV4.create(owner) },
  v3R2: { keys: sampleKeys, wallet: WalletContractV3R2.create(owner) },
  v1R1: { keys: sampleKeys, wallet: WalletContractV1R1.create(owner) },
} satisfies Record<string, Person>;

/** Each name has keys of its own. */
export function person(name: string): Person {
  const keys = keyPairFromSeed(sha256(utf8.encode(name)));
  return { keys, wallet: WalletContractV4.create({ workchain: 0, publicKey: keys.publicKey }) };
}

/** Those who the sample wallet has to do with. */
export const people = {
  alice: person('alice'),
  boris: person('boris'),
  /** Sends small change with advertisements. */
  spammer: person('spammer'),
  /** Nobody should send anything there. */
  restricted: person('restricted'),
  /** Takes deposits for an exchange that the app knows. */
  exchange: person('exchange'),
  /** Pays out what was changed into REZA elsewhere. The service's register knows it. */
  changelly: person('changelly'),
};

/** 0 for a wallet that is not deployed yet. */
export function nextSeqno(chain: Chain, address: Address): number {
  const [seqno] = chain.run(address, 'seqno', []).stack;
  return seqno?.type === 'int' ? Number(seqno.value) : 0;
}

/**
 * Signs messages with a person's keys and sends them, as an app would. The wallet is deployed with its first request.
 * Gives the hash of the external message.
 */
export function sendFrom(chain: Chain, { wallet, keys }: Person, time: number, ...messages: Message[]): Uint8Array {
  const seqno = nextSeqno(chain, wallet.address);
  const body = wallet.signTransfer({ seqno, secretKey: keys.secretKey, sendMode: 3, timeout: time + 60, messages });
  const message = external({ to: wallet.address, init: seqno === 0 ? wallet.init : undefined, body });
  const cell = beginCell().storeWritable(storeMessage(message)).endCell();
  chain.send(cell);
  return cell.hash();
}
