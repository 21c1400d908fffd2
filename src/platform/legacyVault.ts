import { deleteItemAsync, getItemAsync } from 'expo-secure-store';

const options = { keychainService: 'legacy-key-store' };

/** Reads an item that an earlier release of the app kept in a store of its own, without asking the user. */
export async function readLegacyVault(name: string): Promise<string | undefined> {
  return (await getItemAsync(name, options)) ?? undefined;
}

export const deleteFromLegacyVault = (name: string): Promise<void> => deleteItemAsync(name, options);
