/*
 * Lists the jettons and extra currencies of an owner. Holdings are read at the block the indexer
 * has reached, which may differ from the chain's newest. Each jetton is joined with its unclaimed
 * amounts, its price and its description, sorted, and then stripped of the sorting fields.
 */
import { indexedBlock } from '../faults';
import { addressText, readAddress } from '../requests';
import { type Call, service } from '../service';
import { jettonFacts, unclaimedOf } from '../ton/controls';
import { jettonsOf, readMaster } from '../ton/jettons';
import { describeJetton } from './jettons';

/** Extra currencies that people have heard of, by id. */
const currencies = new Map([[100, { symbol: 'TALER', decimals: 8 }]]);

/**
 * Only the exact text "true" sets the flag; "1" or a missing parameter counts as false.
 */
const ownerOf = ({ parameters, query }: Call<unknown>) =>
  readAddress(parameters.owner, query.get('isTestnet') === 'true');

function hintsOf(call: Call<unknown>) {
  const { world, origin } = call;
  const { address: owner, network } = ownerOf(call);
  const unclaimed = unclaimedOf(world, network, owner);
  return jettonsOf(world.ton[network], owner, indexedBlock(world, network).seqno)
    .filter(({ master }) => readMaster(world.ton[network], master))
    .map(({ wallet, master, balance }) => {
      const { usd = 0, first = false } = jettonFacts(world, network, master);
      const waiting = unclaimed.filter((one) => one.wallet.equals(wallet));
      // Unclaimed amounts count as held: a balance of 5 with 3 waiting shows 8, even though the
      // wallet itself has only 5.
      const total = waiting.reduce((sum, { amount }) => sum + amount, balance);
      const described = describeJetton(world, { address: master, network }, origin);
      return {
        first,
        value: (usd * Number(total)) / 10 ** described.jetton.decimals,
        hint: {
          balance: total,
          walletAddress: { address: addressText({ address: wallet, network }), isScam: false, isWallet: true },
          ...described,
          extensions: waiting.length > 0 ? ['custom_payload'] : [],
        },
      };
    })
    .sort((a, b) => Number(b.first) - Number(a.first) || b.value - a.value)
    .map(({ hint }) => hint);
}

/** What an address holds beside REZA. */
export const hints = service({
  name: 'hints',
  host: 'service',
  state: () => null,
  routes: {
    'GET /hints/full/:owner': (call) => {
      const list = hintsOf(call);
      // The jetton's address and the wallet's both lead to the same position. Positions refer to
      // the sorted list, so the index must be built after sorting.
      const index = list.flatMap(({ jetton, walletAddress }, position) =>
        [jetton.address, walletAddress.address].map((address) => [address, position]),
      );
      return { hints: list, addressesIndex: Object.fromEntries(index) };
    },
    'GET /hints/extra/:owner': (call) => {
      const { address, network } = ownerOf(call);
      const { seqno } = indexedBlock(call.world, network);
      return Object.entries(call.world.ton[network].account(address, seqno).currencies).map(([id, amount]) => {
        // An unknown id still gets an entry: 7 is shown as "#7" with 9 decimals.
        const { symbol, decimals } = currencies.get(Number(id)) ?? { symbol: `#${id}`, decimals: 9 };
        return { amount, preview: { id: Number(id), symbol, decimals } };
      });
    },
  },
});
