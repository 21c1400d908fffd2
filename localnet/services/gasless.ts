/*
 * Carries W5 wallets' jetton transfers for a commission in the dollar jetton. `estimate` takes the
 * wanted transfer and returns it with a second one that pays the relay; the client signs both as
 * one request, and `send` checks it and delivers it from the relay's account, with nanotons
 * attached. Both routes find the customer's wallet from the public key. The shared state holds the
 * commission, the cooldown and the time of each wallet's last accepted transfer.
 */
import { z } from 'zod';
import type { Address } from '@/ton/address';
import { fromHex, toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { jettonTransferBody, readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { verify } from '@/ton/keys/sign';
import { internal, loadMessage, loadMessageRelaxed, type Message } from '@/ton/tlb/message';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { loadOutListExtendedV5R1 } from '@/ton/wallets/v5r1/actions';
import { WalletVersions } from '@/ton/wallets/versions';
import { OpCodes } from '@/ton/wallets/WalletContractV5';
import { takePostponement } from '../faults';
import { nextSeqno } from '../people';
import { addressText, networkInPath, readBody, readPart } from '../requests';
import { type Call, service } from '../service';
import { contractAddress } from '../ton/account';
import { dollarMaster } from '../ton/genesis';
import { readWallet, walletOf } from '../ton/jettons';
import { scriptedCode } from '../ton/scripted';
import type { NetworkName } from '../world';

/**
 * The relay's address is derived from this cell and the code, so the account put on each chain
 * must use the same two.
 */
const data = beginCell().storeStringTail('gasless relay').endCell();
export const relayAddress = contractAddress(scriptedCode, data);

/** Nanotons that travel with the commission. */
const ATTACHED = 50_000_000n;
/** Nanotons for the wallet's own work, its deployment included. */
const GAS = 15_000_000n;
/**
 * Must agree with the 64 bytes that `readRequest` loads as the signature.
 */
const SIGNATURE_BITS = 512;

interface Relay {
  /** Base units of the dollar jetton. */
  commission: bigint;
  /** Seconds between two transfers of one wallet. */
  cooldown: number;
  /** Unix seconds of each wallet's last transfer. */
  lastUsed: Map<string, number>;
}

const estimateRequest = z.object({
  master: z.string(),
  data: z.object({
    wallet_address: z.string(),
    wallet_public_key: z.string(),
    messages: z.tuple([z.object({ boc: z.string() })]),
  }),
});
const sendRequest = z.object({ wallet_public_key: z.string(), boc: z.string() });
const terms = z.object({
  commission: z
    .string()
    .regex(/^\d{1,30}$/)
    .optional(),
  cooldown: z.int().min(0).optional(),
});

const refuse = (error: string) => ({ ok: false, error });

/** The W5 wallet of a key, and its dollars. */
function customer({ world }: Call<Relay>, network: NetworkName, key: string) {
  const chain = world.ton[network];
  const wallet = readPart('key', () => contractFromPublicKey(fromHex(key), WalletVersions.v5R1, network === 'testnet'));
  const jettonWallet = walletOf(chain, dollarMaster[network], wallet.address)!;
  // Without a readable jetton wallet the balance counts as zero, so the customer gets "not-enough"
  // instead of an exception.
  return { chain, wallet, jettonWallet, balance: readWallet(chain, jettonWallet)?.balance ?? 0n };
}

/** Null for any message but a jetton transfer through this wallet. */
function jettonsSent({ info, body }: Message, jettonWallet: Address) {
  const transfer = readJettonTransfer(body);
  // Comparing the destination matters because a transfer body alone doesn't tell which jetton it
  // moves; only this wallet holds the customer's dollars.
  if (!transfer || info.type !== 'internal' || !info.dest.equals(jettonWallet)) return null;
  return { ...transfer, value: info.value.coins };
}

function estimate(call: Call<Relay>) {
  const network = networkInPath(call.parameters);
  const { master, data: asked } = readBody(estimateRequest, call);
  const { wallet, jettonWallet, balance } = customer(call, network, asked.wallet_public_key);
  const { commission } = call.state;
  const message = readPart('message', () => loadMessageRelaxed(cellOf(asked.messages[0].boc).beginParse()));
  const transfer = jettonsSent(message, jettonWallet);
  if (master !== dollarMaster[network].toRawString()) return refuse('This jetton pays no fees');
  if (asked.wallet_address !== wallet.address.toRawString()) return refuse('The key is not that of this W5 wallet');
  if (!transfer) return refuse('Only jetton transfers are carried');
  // Compares the commission alone: a balance of exactly 50000 passes a commission of 50000. The
  // sum of all transfers is compared in `send`.
  if (balance < commission) return refuse('not-enough');

  // The relay is both the receiver and the response address, and nothing is forwarded, so the
  // commission arrives as a plain jetton transfer.
  const fee = jettonTransferBody({
    queryId: 0n,
    amount: commission,
    destination: relayAddress,
    responseDestination: relayAddress,
    customPayload: null,
    forwardTonAmount: 0n,
    forwardPayload: null,
  });
  const address = jettonWallet.toRawString();
  // Both messages go to the same jetton wallet, so the init that the customer's message may bring
  // is passed on with the first one only.
  const stateInit = message.init && hexOf(beginCell().storeWritable(storeStateInit(message.init)).endCell());
  return {
    ok: true,
    relay_address: relayAddress.toRawString(),
    commission,
    from: asked.wallet_address,
    valid_until: call.world.now() + 300,
    messages: [
      { address, amount: transfer.value, payload: hexOf(message.body), stateInit },
      { address, amount: ATTACHED, payload: hexOf(fee), stateInit: null },
    ],
  };
}

/** A W5 request that is signed to travel in somebody else's message. */
function readRequest(body: Cell) {
  const slice = body.beginParse();
  if (slice.loadUint(32) !== OpCodes.auth_signed_internal) throw new Error('Not signed for a relay');
  // Array elements are evaluated from left to right, which keeps these reads in the order of the
  // fields. The first word is skipped.
  const [, validUntil, seqno] = [slice.loadUint(32), slice.loadUint(32), slice.loadUint(32)];
  const actions = loadOutListExtendedV5R1(slice);
  const signed = beginCell();
  const bits = body.beginParse();
  // The signature covers everything before itself, so the hash is taken of a cell rebuilt without
  // the last 512 bits but with all references. A body of 642 bits leaves 130 to copy, after which
  // `bits` stands exactly at the signature.
  for (let left = body.bitLength - SIGNATURE_BITS; left > 0; left--) signed.storeBit(bits.loadBit());
  for (const ref of body.refs) signed.storeRef(ref);
  const messages = actions.flatMap((action) => (action.type === 'sendMsg' ? [action.outMsg] : []));
  return { validUntil, seqno, messages, hash: signed.endCell().hash(), signature: bits.loadBytes(64) };
}

/**
 * Works from the form of the request to its terms: destination and signature first, then the
 * messages, the commission, the cooldown, expiry and seqno, and the balance. Each refusal returns
 * before the state or the chain is touched.
 */
function send(call: Call<Relay>) {
  const { state, world } = call;
  const network = networkInPath(call.parameters);
  const { wallet_public_key, boc } = readBody(sendRequest, call);
  const { chain, wallet, jettonWallet, balance } = customer(call, network, wallet_public_key);
  const { info, init, body } = readPart('message', () => loadMessage(cellOf(boc).beginParse()));
  const request = readPart('request', () => readRequest(body));
  if (info.type !== 'external-in' || !info.dest.equals(wallet.address))
    return refuse('The key is not that of this wallet');
  if (!verify(request.hash, request.signature, wallet.publicKey)) return refuse('The signature is wrong');

  // Messages that aren't transfers from this jetton wallet fall out here, so a shorter list than
  // the request's reveals them.
  const transfers = request.messages.flatMap((message) => jettonsSent(message, jettonWallet) ?? []);
  if (transfers.length !== request.messages.length) return refuse('Only jetton transfers are carried');
  // One transfer must pay the whole commission. With 50000 due, two of 25000 to the relay are
  // refused.
  if (!transfers.some(({ destination, amount }) => destination.equals(relayAddress) && amount >= state.commission)) {
    return refuse('The commission is not paid');
  }
  const key = `${network} ${wallet.address.toRawString()}`;
  const lastUsed = state.lastUsed.get(key);
  // Kept apart by network and wallet. With a last transfer at 1000 and a cooldown of 180, requests
  // are refused up to 1179 and accepted from 1180.
  if (lastUsed !== undefined && world.now() < lastUsed + state.cooldown) return refuse('cooldown');
  if (request.validUntil <= world.now() || request.seqno !== nextSeqno(chain, wallet.address))
    return refuse('try-later');
  if (transfers.reduce((sum, { amount }) => sum + amount, 0n) > balance) return refuse('not-enough');

  // Set only once every check has passed, so a refused request doesn't start the cooldown.
  state.lastUsed.set(key, world.now());
  // The relay supplies what the wallet's own messages will spend plus the gas. Two transfers with
  // 50000000 nanotons each make 115000000.
  const value = transfers.reduce((sum, transfer) => sum + transfer.value, GAS);
  const delivery = internal({ to: wallet.address, value, init, body });
  chain.act(relayAddress, { messages: [{ message: delivery }] }, takePostponement(world));
  return { ok: true };
}

const cellOf = (hex: string) => Cell.fromBoc(fromHex(hex));
const hexOf = (cell: Cell) => toHex(cell.toBoc());

/** Pays the network fee of a transfer, and takes jettons for it. */
export const gasless = service({
  name: 'gasless',
  host: 'service',
  state: ({ ton }): Relay => {
    for (const chain of Object.values(ton)) {
      // `send` acts from this address, so the account has to exist on each network first. It
      // starts with 1000 TON, written in nanotons.
      chain.put({ address: relayAddress, code: scriptedCode, data, balance: 1000n * 10n ** 9n });
    }
    return { commission: 50_000n, cooldown: 180, lastUsed: new Map() };
  },
  routes: {
    'GET /gasless/:network/config': ({ parameters }) => {
      const network = networkInPath(parameters);
      return {
        gas_jettons: [{ master_id: addressText({ address: dollarMaster[network], network }) }],
        relay_address: addressText({ address: relayAddress, network }),
      };
    },
    'POST /gasless/:network/estimate': estimate,
    'POST /gasless/:network/send': send,
  },
  controls: {
    /** The commission in base units, 0.05 dollars at first, and the seconds of the cooldown, 180 at first. */
    relay: (call: Call<Relay, z.input<typeof terms>>) => {
      const { commission, cooldown } = readBody(terms, call);
      // The pattern lets through digits only, so BigInt can't throw here. A term left out keeps
      // its present value.
      if (commission !== undefined) call.state.commission = BigInt(commission);
      if (cooldown !== undefined) call.state.cooldown = cooldown;
      return {};
    },
  },
});
