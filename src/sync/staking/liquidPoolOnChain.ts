/*
 * Puts together the liquid pool's status from chain reads alone, for when the service fails and
 * the cache holds no earlier answer. The newest block's number is fetched first, and both the
 * config and the pool are then read at that block, so the round times and the balances belong
 * together.
 */
import type { Network } from '@/core/network';
import { configParse15 } from '@/ton/config/electionTimes';
import { loadConfigParamsAsSlice } from '@/ton/config/params';
import { configParseValidatorSet } from '@/ton/config/validatorSet';
import { LiquidStakingPool } from '@/ton/contracts/liquidPool';
import { addressKey } from '../cache/addressKey';
import { tonClient } from '../chain/clients';
import { getLiquidStakingAddress } from '../parties/knownPools';

/** What the service says of the liquid pool, as the pool itself tells it. */
export async function readLiquidPool(network: Network) {
  const client = tonClient(network);
  const { seqno } = await client.getNewestBlock();
  const params = loadConfigParamsAsSlice((await client.getConfig(seqno, [15, 34])).config.cell);
  const { electorsStartBefore, validatorsElectedFor } = configParse15(params.get(15));
  const validators = configParseValidatorSet(params.get(34));
  if (!validators) throw new Error('The chain names no validators');
  // The config counts in seconds, the pool's reader is given milliseconds: 65,536 becomes
  // 65,536,000.
  const times = {
    startWorkTime: validators.timeSince * 1000,
    electorsStartBefore: electorsStartBefore * 1000,
    validatorsElectedFor: validatorsElectedFor * 1000,
  };
  const address = getLiquidStakingAddress(network.isTestnet);
  const pool = client.openAt(seqno, LiquidStakingPool.createFromAddress(address));
  const status = await pool.getPoolStatus(address, times, network.isTestnet);
  // The address goes back to text, because `readLiquidStatus` parses it again whichever source
  // answered.
  return { ...status, extras: { ...status.extras, address: addressKey(address, network) } };
}
