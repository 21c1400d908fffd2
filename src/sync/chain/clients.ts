/*
 * Builds one chain client for each network when the module loads and hands out the one that fits.
 * Reads go through `repeatReads`, so a failing answer is asked for again before a caller sees it.
 */
import { realClock } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import { settings } from '@/core/settings';
import { appVersion } from '@/platform/appVersion';
import { isIos } from '@/platform/os';
import { TonClient4 } from '@/ton/client/TonClient4';
import { newestBlock } from '../blocks/newestBlock';
import { repeatReads } from './repeatReads';

const USER_AGENT = `Quillon/${appVersion} ${isIos ? 'ios' : 'android'}`;

const createClient = (endpoint: string, isTestnet: boolean, userAgent: string) =>
  new TonClient4({
    endpoint,
    timeout: 5000,
    // A function, so that the block is looked up when the client asks and not once at start.
    // Undefined while none is known.
    knownBlock: () => newestBlock({ isTestnet })?.seqno,
    httpAdapter: repeatReads((url, init) => fetch(url, init), realClock.wait),
    // The own header comes last and so replaces one of the same name.
    requestInterceptor: (request) => ({ ...request, headers: { ...request.headers, 'User-Agent': userAgent } }),
  });

/** One client for each network, for as long as the process runs. */
export const clients = {
  ton: {
    mainnet: createClient(settings.TON_MAINNET_URL, false, USER_AGENT),
    testnet: createClient(settings.TON_TESTNET_URL, true, `${USER_AGENT} (testnet)`),
  },
};

export const tonClient = ({ isTestnet }: Network): TonClient4 =>
  isTestnet ? clients.ton.testnet : clients.ton.mainnet;
