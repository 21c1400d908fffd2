/*
 * Deletes many randomly drawn wallets on a local chain whose servers lag, answer from old blocks
 * or lie, and checks that none is forgotten while it still holds something. Each run funds a new
 * wallet, may add a further gift before the sweep or right after it, draws one kind of trouble,
 * and calls `deleteWallet` up to four times. The rig and its chain serve all runs, so every run
 * undoes its trouble at the end. Failures gather in `wrong` and are judged once after the last
 * run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/sync/cache/queryClient';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { fetchFrom } from '@/testing/fetchFrom';
import { dollarsOf, dollarWallet } from '@/testing/onChain';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { seededRandom } from '@/testing/seededRandom';
import { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { WalletContractV3R2 } from '@/ton/wallets/classic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { dollarMaster } from '../../../../../localnet/ton/genesis';
import { deleteWallet } from './deleteWallet';

// More of them: SEED=7 COUNT=300 vitest run deletionUnderFaults
const { SEED = '1', COUNT = '40' } = process.env;
/**
 * The rig draws from this generator too. One more draw anywhere shifts those after it, and a known
 * seed then plays out differently.
 */
const random = seededRandom(Number(SEED));
const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;
const friend = new Address(0, new Uint8Array(32).fill(1));
const [pool] = knownNominatorPools(false).keys();

let rig: PaymentRig;
beforeEach(async () => {
  rig = await openPaymentRig(random);
  // The service's answers take no time either.
  const fetch = fetchFrom(rig.localnet);
  // The body is read in full before the tracked promise settles, so that no wait for it is left
  // outside what the rig tracks.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    rig.tracked(fetch(url, init).then(async (answer) => new Response(await answer.text(), { status: answer.status }))),
  );
});
afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
  return rig.close();
});

test('no wallet is forgotten that holds something, whatever TON servers say', { timeout: 3_600_000 }, async () => {
  const wrong: string[] = [];
  const ends: Record<string, number> = {};
  const { control, chain, localnet, clock } = rig;
  // With a balance of zero the recipient would make `deleteWallet` ask whether to go on.
  await control.fund({ address: `${friend}`, amount: '1' });
  for (let run = 0; run < Number(COUNT); run++) {
    const version = oneOf([WalletVersions.v4R2, WalletVersions.v5R1]);
    // Seed and run are part of the name because the chain keeps the wallets of earlier runs.
    const { keys, wallet } = personOf(`leaver ${SEED} ${run}`, version);
    const address = `${wallet.address}`;
    // `old` and `twin` are further addresses of the same key, so what lies there would be lost
    // with it too.
    const old = WalletContractV3R2.create({ workchain: 0, publicKey: keys.publicKey }).address;
    const isV4 = version === WalletVersions.v4R2;
    const twin = contractFromPublicKey(keys.publicKey, isV4 ? WalletVersions.v5R1 : WalletVersions.v4R2).address;
    const dollars = { amount: '5000000', jetton: `${dollarMaster.mainnet}` };
    const gifts = {
      coins: () => control.fund({ address, amount: `${toNano('3')}` }),
      dollars: () => control.fund({ address, ...dollars }),
      'dollars on the other wallet': () => control.fund({ address: `${twin}`, ...dollars }),
      stake: () => control.stake({ address, pool: pool!, amount: `${toNano('50')}` }),
      'an old wallet': () => control.fund({ address: `${old}`, amount: `${toNano('3')}` }),
    };
    const places = {
      coins: address,
      dollars: dollarWallet(localnet, wallet.address),
      'dollars on the other wallet': dollarWallet(localnet, twin),
      stake: pool!,
      'an old wallet': old,
    };
    // Read straight from the chain and not through `rig.client`, so the trouble can't colour it. A
    // stake lies with the pool and is missing here.
    const held = () => ({
      coins: chain.account(wallet.address).balance,
      dollars: dollarsOf(localnet, wallet.address) + dollarsOf(localnet, twin),
      old: chain.account(old).balance,
    });
    await gifts.coins();
    // About 30% of the runs get no gift, 28% an early one (0.7 × 0.4) and 42% a late one (0.7 ×
    // 0.6).
    const gift = random() < 0.7 ? oneOf(Object.keys(gifts) as (keyof typeof gifts)[]) : null;
    const isLate = random() < 0.6;
    if (gift && !isLate) await gifts[gift]();
    await rig.pass(oneOf([2, 30]));

    // Listed twice, lies come up in half of the runs.
    const trouble = oneOf(['lag', 'old', 'lies', 'lies']);
    if (trouble === 'lag') await control.lag({ blocks: 4, share: oneOf([0.3, 1]) });
    if (trouble === 'old') rig.oldAnswers = { share: oneOf([0.3, 0.6]), blocks: oneOf([1, 10, 40]) };
    if (trouble === 'lies') rig.lies = oneOf([0.3, 0.6]);
    rig.wrongAbout = `${places[gift ?? 'coins']}`;
    // The service's list of tokens leaves out what is new.
    await control.fault({ path: '/hints', status: 200, body: { hints: [], addressesIndex: {} }, times: 1e6 });

    const account = { address: wallet.address, addressString: address, publicKey: keys.publicKey, version };
    const none = new Uint8Array();
    let sweeps = 0;
    let left = '';
    // Runs between the first post and the look that follows it, which has to notice the late gift.
    const arrive = async () => {
      if (gift && isLate) await gifts[gift]();
      await control.blocks();
    };
    const deletion = {
      account: { ...account, secretKeyEnc: none, utilityKey: none },
      network: mainnet,
      recipient: `${friend}`,
      signal: new AbortController().signal,
    };
    const attempt = () =>
      deleteWallet(deletion, {
        clock,
        client: () => rig.client,
        openTransfers: {
          prepareSigning: rig.openTransfers.prepareSigning,
          async post(request) {
            // Counted before the post, so that one that raises counts as well.
            sweeps++;
            const outcome = await rig.openTransfers.post(request);
            if (sweeps === 1) await arrive();
            return outcome;
          },
        },
        takesCoins: () => true,
        needsMemo: () => false,
        isImpostor: () => false,
        confirm: async () => true,
        authenticate: async () => keys,
        onCompleted() {},
        // Judged at the very moment of forgetting. Forgotten dollars, for example, give `0 5000000
        // 0 false`.
        forgetWallet() {
          const { coins, dollars, old } = held();
          const hasStake = gift === 'stake';
          if (coins || dollars || old || hasStake) left = `${coins} ${dollars} ${old} ${hasStake}`;
        },
      });
    // `deleteWallet` never starts again by itself, so this loop stands for a user who does.
    for (let tries = 0; tries < 4; tries++) {
      const end = await rig.run(attempt()).catch((error) => {
        if (error instanceof SigningRefused) return { type: error.reason };
        throw error;
      });
      const name = 'title' in end ? end.title : end.type;
      ends[name] = (ends[name] ?? 0) + 1;
      if (end.type === 'deleted') break;
    }
    if (left) wrong.push(`${run} (${trouble}, ${gift}, ${isLate ? 'late' : 'early'}): forgotten with ${left}`);
    const sent = rig.historyOf(wallet.address).flatMap(({ outMessages }) => outMessages);
    const isAstray = sent.some(({ info }) => info.type !== 'internal' || !info.dest.equals(friend));
    // Fewer messages than sweeps are fine, since a post may fail; more would mean that one sweep
    // paid twice.
    if (isAstray || sent.length > sweeps) wrong.push(`${run} (${trouble}): ${sent.length} sent for ${sweeps} sweeps`);
    rig.lies = 0;
    rig.oldAnswers = { share: 0, blocks: 0 };
    await control.lag({ blocks: 0 });
    await control.fault({ path: '/hints', times: 0 });
    await rig.pass(60);
  }
  if (process.env.COUNT) console.log(ends);
  expect(wrong, `seed ${SEED}`).toEqual([]);
  // Refusing every deletion would also leave `wrong` empty. With 40 runs, more than 4 must end in
  // a deletion.
  expect(ends.deleted).toBeGreaterThan(Number(COUNT) / 10);
});
