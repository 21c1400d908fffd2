import { useAtom } from 'jotai';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { useNetwork } from '../network';
import { tolerantRecord } from '../service/schemas';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { readJson, sharedStoragePersistence } from '../stores/storage';

const KEY = 'walletsSettings';

const settingsSchema = z.object({
  /** Null: none chosen. */
  name: z.string().nullable(),
  /** Index of the picture. Null: made from the address. */
  avatar: z.number().nullable(),
  color: z.number().nullable().default(null),
});
export type WalletSettings = z.infer<typeof settingsSchema>;
/** By friendly address. A wallet has its own on each network. */
export type WalletsSettings = Readonly<Record<string, WalletSettings>>;

const recordSchema = tolerantRecord(settingsSchema);

export const walletsSettingsAtom = persistedAtom(sharedStoragePersistence, KEY, recordSchema, {});

export const useWalletsSettings = () => useAtom(walletsSettingsAtom);

/** One wallet's settings and their setter. A text is taken as the key as it stands. */
export function useWalletSettings(address: Address | string | undefined) {
  const { isTestnet } = useNetwork();
  const [all, setAll] = useWalletsSettings();
  const key = Address.isAddress(address) ? address.toString({ testOnly: isTestnet }) : address;

  const settings: Partial<WalletSettings> = (key && all[key]) || {};
  const setSettings = ({ name = null, avatar = null, color = null }: Partial<WalletSettings>) => {
    if (key) setAll((latest) => ({ ...latest, [key]: { name, avatar, color } }));
  };
  return [settings, setSettings] as const;
}

/** For code outside screens. */
export const getWalletsSettings = (): WalletsSettings => readJson(sharedStoragePersistence, KEY, recordSchema) ?? {};

export const setWalletsSettings = (record: WalletsSettings): void => rootStore().set(walletsSettingsAtom, record);
