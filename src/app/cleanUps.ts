import { deleteBackupMarks } from '@/core/appState/backupMarks';
import type { LeavingWallet } from '@/core/appState/leavingWallet';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { deleteSearchParamsNaming } from '@/core/links/campaign';
import { deleteErrorLogsNaming } from '@/core/log';
import { addressFormatsHistoryAtom } from '@/core/preferences/addressFormats';
import { walletsAppModesAtom } from '@/core/preferences/appMode';
import { forgetBannersOf } from '@/core/preferences/hiddenBanners';
import { walletsSettingsAtom } from '@/core/preferences/walletSettings';
import { deleteEntries } from '@/core/stores/persistedAtom';
import { forgetGrowingPrice } from '@/screens/home/solana/data/growingPrice';
import { openSolanaTransfers } from '@/screens/transfer/solana/data/openSolanaTransfers';
import { clearDomainKeysState } from '@/screens/webview/data/domainKeys';
import { forgetNewPhrase } from '@/security/keys/newPhrase';
import type { CleanUps } from '@/security/removal/forgetWallet';
import { clearProvisioningCredentials } from '@/sync/card/credentialSet';
import { favoriteNuvelaAccountsAtom } from '@/sync/card/favoriteNuvelaAccount';
import { forgetNuvelaTokens } from '@/sync/card/nuvelaToken';
import { oldWalletsOf } from '@/sync/chain/oldWallets';
import { forgetMarks } from '@/sync/exchange/marks';
import { sentTokensAtom } from '@/sync/history/sentTokens';
import { forgetPaid } from '@/sync/parties/paidAddresses';
import { syncedValues } from '@/sync/shared/useCloudValue';
import { forgetConnectedApps } from '@/sync/tonconnect/stores';
import { openTransfers } from '@/sync/transfers/openTransfers';

/** A feature that keeps anything of a wallet adds its line here, and uses it in `e2e/removal.spec.ts`. */
export const cleanUps: CleanUps = {
  openTransfers: dropOpenTransfers,
  newPhrase: ({ isLast }) => isLast && forgetNewPhrase(),
  backupMarks: ({ addresses }) => addresses.forEach(deleteBackupMarks),
  settings: ({ names }) => deleteEntries(walletsSettingsAtom, names),
  appMode: ({ names }) => deleteEntries(walletsAppModesAtom, names),
  favoriteCardAccount: ({ names }) => deleteEntries(favoriteNuvelaAccountsAtom, names),
  cardTokens: ({ names }) => forgetNuvelaTokens(names),
  phoneWalletCredentials: ({ isLast }) => isLast && clearProvisioningCredentials(),
  addressFormats: ({ names }) => deleteEntries(addressFormatsHistoryAtom, names),
  paidAddresses: forgetPaid,
  sentTokens: ({ names }) => deleteEntries(sentTokensAtom, names),
  hiddenBanners: ({ names }) => forgetBannersOf(names),
  growingPrice: ({ account, heir }) => heir || forgetGrowingPrice(solanaAddressFromPublicKey(account.publicKey)),
  syncedValues: (wallet) => syncedValues.handOver(wallet),
  connectedApps: ({ names }) => forgetConnectedApps(names),
  domainKeys: ({ addresses }) => addresses.forEach(clearDomainKeysState),
  depositMarks: ({ names }) => forgetMarks(names),
  linkParameters: ({ names }) => deleteSearchParamsNaming(names),
  errors: ({ names }) => deleteErrorLogsNaming(names),
};

/**
 * A migration signs for the older wallets of the key, and its Solana side belongs to every wallet with it. What a Ledger
 * has signed stays until it is settled, or the device is emptied: the account may be back before, and must not pay it again.
 */
function dropOpenTransfers({ account, isLedger, addresses, heir, isLast }: LeavingWallet): void {
  if (isLedger) return;
  const older = heir ? [] : oldWalletsOf(account.publicKey).map(({ address }) => address);
  // The device's next owner must hear of none.
  if (isLast) openTransfers.dropAll();
  else for (const address of [...addresses, ...older]) openTransfers.drop(address);
  if (!heir) openSolanaTransfers.drop(solanaAddressFromPublicKey(account.publicKey));
}
