import { atom } from 'jotai';
import { z } from 'zod';
import { persistedAtom } from '../stores/persistedAtom';
import { storage } from '../stores/storage';
import { accountOnNetwork } from './accountOnNetwork';
import type { WalletAccount } from './appState';
import { appStateAtom } from './appStateAtom';

const numbersSchema = z.object({
  /** The highest that was ever given. */
  last: z.number(),
  given: z.record(z.string(), z.number()),
});
type Numbers = z.infer<typeof numbersSchema>;

const numbersAtom = persistedAtom(storage, 'walletNumbers', numbersSchema, { last: 0, given: {} });

/** A V5R1 wallet has another address on each network, and is still one wallet. */
const keyOf = (account: WalletAccount) => accountOnNetwork(account, false).address.toRawString();

/** Wallets that have no number yet get the next ones. Those of others go, and are never given again. */
function numberWallets({ last, given }: Numbers, accounts: readonly WalletAccount[]): Numbers {
  const numbers: Numbers['given'] = {};
  for (const key of accounts.map(keyOf)) numbers[key] ??= given[key] ?? ++last;
  return { last, given: numbers };
}

/** The number in the name that each wallet has by itself, by raw address. A change of the accounts is written to it. */
export const walletNumbersAtom = atom(
  (get): ReadonlyMap<string, number> => {
    const { addresses } = get(appStateAtom);
    const { given } = numberWallets(get(numbersAtom), addresses);
    return new Map(addresses.map((account) => [account.address.toRawString(), given[keyOf(account)]!]));
  },
  (get, set, before: readonly WalletAccount[], after: readonly WalletAccount[]) => {
    // A device that was filled by an earlier version has no numbers, and the first change may be a removal.
    const numbers = numberWallets(get(numbersAtom), before);
    set(numbersAtom, after.length > 0 ? numberWallets(numbers, after) : null);
  },
);
