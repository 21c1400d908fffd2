import { getItemAsync } from 'expo-secure-store';

/** Reads an item that an earlier release of the app kept in a store of its own, without asking the user. */
export async function readLegacyVault(name: string): Promise<string | undefined> {
  return (await getItemAsync(name, { keychainService: 'legacy-key-store' })) ?? undefined;
}
