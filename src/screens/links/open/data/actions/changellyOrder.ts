import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { rootStore } from '@/core/stores/rootStore';
import { isOwnerInUse, type LinkContext, screenOnTop, withLoader } from '@/navigation/links/linkContext';
import { typedNavigate } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { selectLedgerAccount } from '@/security/ledger/selection';
import { currentAccounts, findNamedWallet, switchWallet } from '@/sync/accounts/namedWallet';
import { parseAddress } from '@/ton/address';
import { fetchChangellyTransactionDetails } from '../../../../swap/exchange/data/client';

/** Opens an exchange order, over the home of the wallet that the link names. */
export async function resolveAndNavigateToChangellyOrder(
  { transactionId, address }: ResolvedUrl<'changelly-transaction'>,
  context: LinkContext,
): Promise<void> {
  const screen = screenOnTop(context.navigation);
  const changellyTransaction = await withLoader(context, () => fetchChangellyTransactionDetails({ transactionId }));
  // A switch of wallets closes every screen: not what the user has begun meanwhile, and never from behind the lock.
  if (!isOwnerInUse(context) || screenOnTop(context.navigation) !== screen) return;
  // The screen that took the link goes with its wallet's home.
  const mover = switchToNamed(address, context) ? navigationRef : context.navigation.base;
  typedNavigate(mover, 'ChangellyOrder', { changellyTransaction });
}

/** Goes to the home of the wallet with this address. False when that is in use already, or a stranger's. */
function switchToNamed(text: string, { owner, isLedger, navigation, network }: LinkContext): boolean {
  const address = parseAddress(text);
  if (owner && address?.equals(owner)) return false;
  const named = findNamedWallet(text, currentAccounts());
  if (named) {
    if ((named.isSelected && !isLedger) || !switchWallet(named.account, network)) return false;
    navigation.navigateAndReplaceHome();
    return true;
  }
  const accounts = rootStore().get(listedLedgerWalletsAtom);
  const hardware = address && accounts.find((account) => parseAddress(account.address)?.equals(address));
  if (!hardware) return false;
  rootStore().set(selectLedgerAccount, hardware);
  navigation.navigateLedgerApp();
  return true;
}
