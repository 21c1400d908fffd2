import { atom } from 'jotai';
import { accountOnNetwork } from './accountOnNetwork';
import type { WalletAccount } from './appState';
import { appStateAtom } from './appStateAtom';
import { numbersAtom, numberWallets, renumber } from './numberWallets';

const storedAtom = numbersAtom('walletNumbers');

/** A V5R1 wallet has another address on each network, and is still one wallet. */
const keyOf = (account: WalletAccount) => accountOnNetwork(account, false).address.toRawString();

/** The number in the name that each wallet has by itself, by raw address. A change of the accounts is written to it. */
export const walletNumbersAtom = atom(
  (get): ReadonlyMap<string, number> => {
    const { addresses } = get(appStateAtom);
    const { given } = numberWallets(get(storedAtom), addresses.map(keyOf));
    return new Map(addresses.map((account) => [account.address.toRawString(), given[keyOf(account)]!]));
  },
  (get, set, before: readonly WalletAccount[], after: readonly WalletAccount[]) =>
    set(storedAtom, renumber(get(storedAtom), before.map(keyOf), after.map(keyOf))),
);
