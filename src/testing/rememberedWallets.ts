import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { hideIds } from '@/screens/banners/data/hideIds';
import { toBase64 } from '@/ton/bytes';

/** The ids of the banners that stand on a fresh home of these wallets. */
export const walletBanners = (wallets: readonly { publicKey: Uint8Array }[]): string[] => [
  hideIds.addressFormat,
  hideIds.w5,
  hideIds.exchange,
  ...new Set(wallets.map(({ publicKey }) => hideIds.solana(solanaAddressFromPublicKey(publicKey)))),
];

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
    hiddenBanners: JSON.stringify(walletBanners([{ publicKey: key }])),
    ...Object.fromEntries(addresses.map((address) => [`backup_${address}`, true])),
  };
}
