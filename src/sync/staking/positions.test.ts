/*
 * Runs both liquid staking readers against a local network and checks whose position they accept.
 * The account is funded and blocks are made before the cases start, so that each reader first
 * finds a genuine position of its own.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { fetchFrom } from '@/testing/fetchFrom';
import { people, sampleWallets } from '../../../localnet/people';
import { usdeAccounts } from '../../../localnet/staking/usde';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { fetchLiquidStakingMember } from './liquidPool';
import { fetchLiquidUSDeStakingMember } from './usdeStake';

const network = { isTestnet: false };
const me = `${sampleWallets.v4R2.wallet.address}`;
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  await localnet.control.fund({ address: me, amount: '1000000', jetton: `${usdeAccounts.mainnet.tsMinter}` });
  await localnet.control.blocks({ count: 6 });
}, 60_000);
afterAll(() => localnet.close());

test.each([
  ['/staking/member/liquid/info', fetchLiquidStakingMember],
  ['/usde/staking/member/liquid/info', fetchLiquidUSDeStakingMember],
])("%s: somebody else's position is never taken for the member's", async (path, read) => {
  const mine = await read(me, network);
  expect(mine).toMatchObject({ owner: me });
  const fault = (body: unknown) => localnet.control.fault({ path, status: 200, body });
  // Built from the genuine answer, so that the owner is what the reader objects to. The balance
  // was read into a bigint and is replaced by text, as the service sends it.
  await fault({ ...mine, balance: '1', owner: `${people.alice.wallet.address}`, timeLocked: null });
  await expect(read(me, network)).rejects.toThrow("somebody else's");
  // Without a position there is no owner to compare, so null passes through instead of raising.
  await fault(null);
  expect(await read(me, network)).toBe(null);
});
