import { atom, useSetAtom } from 'jotai';
import { accountOnNetwork } from '@/core/appState/accountOnNetwork';
import { type AppState, getAppState, setAppState } from '@/core/appState/appState';
import { getIsTestnet, IS_SANDBOX, networkAtom } from '@/core/network';
import { clientPersister } from '@/core/stores/clientPersister';
import { emptyPersistence } from '@/core/stores/emptyPersistence';
import { storageQuery } from '@/core/stores/storage';
import { forgetBlocks } from '../blocks/followBlocks';
import { saveAccounts } from './saveAccounts';

/** Takes the app to a network, accounts included, and empties what was stored for the other one. */
export const switchNetwork = atom(null, (_get, set, isTestnet: boolean) => {
  set(networkAtom, { isTestnet });
  if (IS_SANDBOX) return;
  forgetBlocks();
  const state = getAppState();
  if (state.addresses.length > 0) set(saveAccounts, onNetwork(state, isTestnet), isTestnet);
  emptyPersistence();
  storageQuery.clearAll();
  clientPersister.removeClient();
});

/** Takes "testnet"; any other name means mainnet. */
export function useSetNetwork() {
  const change = useSetAtom(switchNetwork);
  return (name: string) => change(name === 'testnet');
}

/**
 * Call it before the accounts are first used: a switch that was cut off leaves V5R1 accounts with the other network's
 * addresses.
 */
export function correctAddresses(): void {
  const isTestnet = getIsTestnet();
  const state = getAppState();
  const right = onNetwork(state, isTestnet);
  if (right.addresses.some((account, index) => account !== state.addresses[index])) setAppState(right, isTestnet);
}

const onNetwork = (state: AppState, isTestnet: boolean): AppState => ({
  ...state,
  addresses: state.addresses.map((account) => accountOnNetwork(account, isTestnet)),
});
