import { beginCell } from '@/ton/cell/Builder';
import { internal } from '@/ton/tlb/message';
import { contractAddress } from './account';
import type { Chain } from './chain';
import { scriptedCode } from './scripted';

const data = beginCell().storeStringTail('treasury').endCell();

/** Pays for everything that a test or the seed gives away, and is the admin of the jettons made here. */
export const treasury = contractAddress(scriptedCode, data);

/** Nanotons: as much as there is of the currency in all. */
const WEALTH = 5_000_000_000n * 10n ** 9n;

export function openTreasury(chain: Chain): void {
  chain.put({ address: treasury, code: scriptedCode, data, balance: WEALTH });
}

/** Sends a message from the treasury: it leaves with the next block and arrives with the one after. */
export function pay(chain: Chain, message: Parameters<typeof internal>[0]): void {
  if (message.extracurrency) chain.issue(treasury, message.extracurrency);
  chain.act(treasury, { messages: [{ message: internal({ bounce: false, ...message }) }] });
}
