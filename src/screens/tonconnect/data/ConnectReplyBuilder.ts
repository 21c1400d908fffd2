/*
 * Turns the items of a connect request into replies made with one wallet's keys.
 * `createReplyItems` picks the reply by the item's name and hands proofs to the two item methods,
 * which share `#prove` and differ in the owner they sign for and in how the signature is written
 * as text. The manifest serves for its URL alone, whose domain goes into the signed hash.
 */
import { base58 } from '@scure/base';
import { getTimeSec } from '@/sync/blocks/chainClock';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { Address } from '@/ton/address';
import { toBase64, toHex, utf8 } from '@/ton/bytes';
import { sign } from '@/ton/keys/sign';
import type { ConnectItemReply } from '@/tonconnect/connectRecords';
import type { AppManifest } from '@/tonconnect/manifest';
import { createProofHash } from '@/tonconnect/proof';
import { type ConnectRequest, chainOf } from '@/tonconnect/protocol';

/** Answers the items of one connect request. Each method raises for what it can't answer. */
export class ConnectReplyBuilder {
  constructor(
    readonly request: ConnectRequest,
    readonly manifest: Pick<AppManifest, 'url'>,
  ) {}

  /** In the order of the request. `walletStateInit` is a bag of cells in Base64. */
  createReplyItems(
    address: string,
    secretKey: Uint8Array,
    publicKey: Uint8Array,
    walletStateInit: string,
    isTestnet: boolean,
  ): ConnectItemReply[] {
    const raw = Address.parse(address).toRawString();
    // One item that raises ends the whole map, so the caller gets a full list or an error, never a
    // part of it.
    return this.request.items.map(({ name, payload }) => {
      if (name === 'ton_proof') return this.createTonProofItem(raw, secretKey, payload);
      if (name === 'solana_proof') return this.createSolanaProofItem(publicKey, secretKey, payload);
      if (name !== 'ton_addr') throw new Error('Unsupported method');
      return { name, address: raw, network: chainOf(isTestnet), walletStateInit, publicKey: toHex(publicKey) };
    });
  }

  createTonProofItem(address: string, secretKey: Uint8Array, payload: string | undefined) {
    return { name: 'ton_proof', proof: this.#prove(Address.parse(address), secretKey, payload, toBase64) } as const;
  }

  createSolanaProofItem(solanaPublicKey: Uint8Array, secretKey: Uint8Array, payload: string | undefined) {
    return { name: 'solana_proof', proof: this.#prove(solanaPublicKey, secretKey, payload, base58.encode) } as const;
  }

  #prove(owner: Address | Uint8Array, secretKey: Uint8Array, payload: unknown, write: (bytes: Uint8Array) => string) {
    // An empty string passes, a missing payload raises.
    if (typeof payload !== 'string') throw new Error('A proof needs a payload');
    const value = domainOfApp(this.manifest.url);
    if (!value) throw new Error('Invalid URL');
    // Read once: the hash covers this very number, so the reply has to carry the same one.
    const timestamp = getTimeSec();
    const signature = write(sign(createProofHash(owner, value, timestamp, payload), secretKey));
    // The length is in UTF-8 bytes, not characters: "app.test" gives 8.
    return { timestamp, domain: { lengthBytes: utf8.encode(value).length, value }, signature, payload };
  }
}
