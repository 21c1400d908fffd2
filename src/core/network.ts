import { atom, useAtomValue } from 'jotai';
import { RESET } from 'jotai/utils';
import { warn } from './log';
import { settings } from './settings';
import { persistedAtom } from './stores/persistedAtom';
import { storage } from './stores/storage';

export interface Network {
  isTestnet: boolean;
}

/** How servers and query keys call a network. */
export const networkName = ({ isTestnet }: Network) => (isTestnet ? 'testnet' : 'mainnet');

/** Solana's test network has a name of its own. */
export const solanaNetworkName = ({ isTestnet }: Network) => (isTestnet ? 'devnet' : 'mainnet');

export const isTestnetKey = 'isTestnet';

/** Sandbox editions work on testnet and refuse every change. */
export const IS_SANDBOX = settings.SANDBOX_APPLICATION_IDS.split(' ').includes(settings.APPLICATION_ID);

const mainnet: Network = { isTestnet: false };
const testnet: Network = { isTestnet: true };
const isTestnetAtom = persistedAtom(storage, isTestnetKey, 'boolean', false, { mustBeStored: true });

/** The network that the whole app works against. Change it through `switchNetwork`, which also empties the caches. */
export const networkAtom = atom(
  (get): Network => (IS_SANDBOX || get(isTestnetAtom) ? testnet : mainnet),
  (_get, set, network: Network | typeof RESET) => {
    if (IS_SANDBOX) {
      warn('[network] attempt to change network in Sandbox');
      return;
    }
    set(isTestnetAtom, network === RESET ? false : network.isTestnet);
  },
);

export const useNetwork = (): Network => useAtomValue(networkAtom);

/** For code outside screens: reads the store itself. */
export const getIsTestnet = (): boolean => IS_SANDBOX || storage.getBoolean(isTestnetKey) === true;
