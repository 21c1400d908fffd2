/*
 * Gives components a jotai store of their own with one made-up account selected, so they can read
 * a wallet while the gallery's store stays as it was.
 */
import { createStore, useStore } from 'jotai';
import { useState } from 'react';
import type { WalletAccount } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { themeStyleState } from '@/ui/theme/themeStyle';

export const walletAddress = new Address(0, new Uint8Array(32).fill(7));

/** A device with one wallet, in the gallery's colours. */
export function useOneWallet() {
  const gallery = useStore();
  // The initialiser keeps one store across renders. The theme is copied here once, so a later
  // change in the gallery's store doesn't reach it.
  const [store] = useState(() => {
    const own = createStore();
    const account = {
      address: walletAddress,
      addressString: walletAddress.toString(),
      publicKey: new Uint8Array(32),
      version: WalletVersions.v5R1,
    } as WalletAccount;
    own.set(appStateAtom, { addresses: [account], selected: 0 });
    own.set(themeStyleState, gallery.get(themeStyleState));
    return own;
  });
  return store;
}
