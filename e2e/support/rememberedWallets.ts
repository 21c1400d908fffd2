import { toBase64 } from '@/ton/bytes';

/** What the main store of a device holds whose set-up is done. The secrets of these wallets can't be opened. */
export function rememberedWallets(
  addresses: readonly string[],
  key: Uint8Array = new Uint8Array(32),
): Record<string, string | boolean> {
  const byte = toBase64(Uint8Array.of(1));
  const publicKey = toBase64(key);
  const accounts = addresses.map((address) => ({ address, publicKey, secretKeyEnc: byte, utilityKey: byte }));
  return {
    app_state: JSON.stringify({ version: 2, selected: 0, addresses: accounts }),
    'passcode-state': 'set',
    ...Object.fromEntries(addresses.map((address) => [`backup_${address}`, true])),
  };
}
