/*
 * Serves Solana data over HTTP and web sockets, and gives controls for moving the simulated chain
 * along. A handler finds its chain by the cluster in the path, by a query or by a control's
 * `network`, and reads or acts on it directly, so nothing here caches chain data. History goes
 * through `historyRecord` before it is sent. The one state of the service is the set of open
 * sockets, which `watch` fills and empties and `solanaDisconnect` walks through.
 */
import type { Address } from '@solana/kit';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { fromNano } from '@/ton/coins';
import { readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { tokenPicture } from '../services/pictures';
import { textPage } from '../services/website';
import type { NetworkName } from '../world';
import { historyRecord, uiAmounts } from './indexed';
import { wordsOf } from './machine';
import { minting, solTransfer, tokenTransfer, treasury } from './payers';
import { chainInPath, solanaAddress } from './requests';
import { type Landed, type SolanaChain, solanaChain } from './SolanaChain';
import { tokenInfo } from './tokenInfo';
import { LISTED_DECIMALS, listedTokens, placeMint, readMint, readTokenAccount, tokenAccountOf } from './tokens';

const ofAddress = z.object({ address: solanaAddress });
const historyPage = ofAddress.extend({ limit: z.int().min(1).max(100), before: z.string().nullish() });

const onNetwork = z.object({ network: z.enum(['mainnet', 'testnet']).optional() });
/**
 * Eighteen digits at most keep the amount below the token program's 64-bit limit. Signs, points
 * and empty text are refused. For SOL, "1500000000" is 1.5 SOL.
 */
const funding = onNetwork.extend({
  address: solanaAddress,
  /** Decimal text in the smallest unit. */
  amount: z.string().regex(/^\d{1,18}$/),
  /** Without it, SOL. Where there is no mint yet, an unlisted one with 9 decimals is made. */
  mint: solanaAddress.optional(),
});
const someSlots = onNetwork.extend({ count: z.int().min(0).max(1_000_000) });

type Sockets = Set<WebSocket>;
type Control<Schema extends z.ZodType> = Call<Sockets, z.input<Schema>>;

/**
 * Goes through the listed tokens rather than the owner's accounts, so an unlisted mint made by
 * `fund` doesn't show up here.
 */
function holdings(call: Call<Sockets>) {
  const chain = chainInPath(call);
  const { address: owner } = readBody(ofAddress, call);
  return listedTokens[chain.network].flatMap((token) => {
    const amount = readTokenAccount(chain.machine, tokenAccountOf(owner, token.address))?.amount;
    // A missing token account drops the token, while an existing one with a balance of 0 stays in
    // the answer.
    if (amount === undefined) return [];
    const logoURI = `${call.origin}/solana/pictures/${token.symbol}`;
    const chainId = chain.network === 'mainnet' ? 101 : 103;
    return [{ ...token, chainId, logoURI, decimals: LISTED_DECIMALS, amount, ...uiAmounts(amount, LISTED_DECIMALS) }];
  });
}

/**
 * Tokens take two transactions: the treasury mints to its own account, then pays the recipient
 * from there. The recipient's history thus shows a `TRANSFER`; minting straight to them would read
 * as `TOKEN_MINT`.
 */
function fund(call: Control<typeof funding>) {
  const { address, amount: text, mint, network } = readBody(funding, call);
  const [chain, amount] = [solanaChain(call.world, network), BigInt(text)];
  // Has to come before the minting, whose instructions need an existing mint. One that is already
  // there keeps its decimals.
  if (mint && !readMint(chain.machine, mint)) placeMint(chain.machine, mint, treasury.address, 9);
  if (mint) chain.act(treasury, ...minting(treasury.address, mint, amount));
  const payment = mint
    ? tokenTransfer(treasury.address, address, mint, amount)
    : [solTransfer(treasury.address, address, amount)];
  // The answer carries the payment's signature, not that of the minting before it.
  const { err, signature } = chain.act(treasury, ...payment)!;
  if (err) throw new Refusal(400, wordsOf(err));
  return { signature };
}

function explorerPage({ world, parameters, query }: Call<Sockets>) {
  // Anything but `devnet`, a missing `cluster` included, shows mainnet.
  const chain = solanaChain(world, query.get('cluster') === 'devnet' ? 'testnet' : 'mainnet');
  const landed = chain.landed.get(parameters.signature!);
  if (!landed) throw new Refusal(404, 'There is no such transaction');
  return textPage({
    title: 'Solana transaction',
    sections: [
      ['Signature', landed.signature],
      ['Result', landed.err ? wordsOf(landed.err) : 'Success'],
      ['Fee', `${fromNano(landed.fee)} SOL`],
      ['Slot', `${landed.slot}`],
      ['Time', new Date(landed.time * 1000).toUTCString()],
    ],
  });
}

/** As nodes do it: of the account itself, so never of the tokens, which lie in accounts of their own. */
function watch(socket: WebSocket, chain: SolanaChain, address: Address, sockets: Sockets) {
  const tell = ({ slot, before, after }: Landed) => {
    const data = { result: { context: { slot } } };
    // An account absent on both sides gives undefined twice, which counts as no change. The
    // message has the slot but no balance.
    const hasChanged = before.get(address)?.lamports !== after.get(address)?.lamports;
    if (hasChanged) socket.send(JSON.stringify({ event: 'message', data }));
  };
  chain.listeners.add(tell);
  sockets.add(socket);
  // Both removals are needed: a listener left behind would go on sending to a closed socket, and a
  // socket left behind would be counted by `solanaDisconnect`.
  socket.on('close', () => {
    chain.listeners.delete(tell);
    sockets.delete(socket);
  });
}

const position = z.object({ before: z.string().nullish() }).nullish();
/**
 * Two cursors, because the owner's history and that of the token account are paged independently.
 */
const feedPage = z.object({
  account: z.object({ solanaAddress: z.string().optional(), solanaATAaddress: z.string().nullish() }),
  cursor: z.object({ solana: position, solanaToken: position }),
});

/** What the combined history has of Solana: the USDC account's records, and the owner's other ones. */
export function solanaEntries(call: Call<unknown>, network: NetworkName) {
  const { account, cursor } = readBody(feedPage, call);
  // Both addresses are required; with one of them missing, the answer is empty rather than
  // partial.
  if (!account.solanaAddress || !account.solanaATAaddress) return [];
  // A USDC transfer can stand in the history of the owner and of the token account. Keeping it
  // from the latter alone avoids a double entry. USDC is taken by its place, the first in
  // `listedTokens`, so the order of that list matters here.
  const records = (address: string, from: z.infer<typeof position>, ofUsdc: boolean) =>
    solanaChain(call.world, network)
      .historyOf(address, from?.before)
      .map(historyRecord)
      .filter(
        ({ tokenTransfers }) =>
          tokenTransfers.some(({ mint }) => mint === listedTokens[network][0]!.address) === ofUsdc,
      );
  // The two runs are joined one after the other, not sorted by time.
  return [
    ...records(account.solanaAddress, cursor.solana, false),
    ...records(account.solanaATAaddress, cursor.solanaToken, true),
  ];
}

/** What the maker's service knows of Solana, read off the chain. */
export const solanaApi = service({
  name: 'solanaApi',
  host: 'service',
  state: (): Sockets => new Set(),
  routes: {
    'POST /solana/tokens/:cluster': holdings,
    'POST /solana/transactions/:cluster': (call) => {
      const { address, limit, before } = readBody(historyPage, call);
      return chainInPath(call).historyOf(address, before).slice(0, limit).map(historyRecord);
    },
    'POST /token/info': tokenInfo,
    'GET /solana/pictures/:symbol': ({ parameters }) => tokenPicture(parameters),
    'GET /tx/:signature': explorerPage,
  },
  // The same two names that `chainInPath` takes. `testnet` is what the world calls the network,
  // and isn't valid in a path.
  admits: ({ parameters }) => ['mainnet', 'devnet'].includes(parameters.cluster!),
  sockets: {
    '/solana/:cluster/account/:address/ws': (socket, call) =>
      watch(socket, chainInPath(call), call.parameters.address as Address, call.state),
  },
  controls: {
    fundSolana: fund,
    solanaSlots: (call: Control<typeof someSlots>) => {
      const { network, count } = readBody(someSlots, call);
      solanaChain(call.world, network).passSlots(count);
      return {};
    },
    /** The next transaction is taken without a simulation, so that a failing one lands. */
    solanaSkipPreflight: (call: Control<typeof onNetwork>) => {
      // `sendTransaction` clears this flag on the chain once a transaction has passed its
      // signature check, so a badly signed one doesn't use it up.
      solanaChain(call.world, readBody(onNetwork, call).network).skipsPreflight = true;
      return {};
    },
    /** Cuts the sockets, and says how many there were. */
    solanaDisconnect: ({ state }) => {
      // Counted before the cutting, since the close handlers from `watch` take sockets out of this
      // very set.
      const count = state.size;
      for (const socket of state) socket.terminate();
      return { count };
    },
  },
  onBlock: (block, _state, world) => solanaChain(world, block.network).passSlots(),
});
