import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { isOwnerInUse, type LinkContext, screenOnTop, showError, withLoader } from '@/navigation/links/linkContext';
import { typedNavigate } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { selectLedgerAccount } from '@/security/ledger/selection';
import { currentAccounts, findNamedWallet, switchWallet } from '@/sync/accounts/namedWallet';
import { parseAddress } from '@/ton/address';
import { fetchChangellyTransactionDetails } from '../../../../swap/exchange/data/client';

/** Opens an exchange order, over the home of the wallet that it pays out to. A stranger's would read as if the user got that. */
export async function resolveAndNavigateToChangellyOrder(
  { transactionId }: ResolvedUrl<'changelly-transaction'>,
  context: LinkContext,
): Promise<void> {
  const screen = screenOnTop(context.navigation);
  const changellyTransaction = await withLoader(context, () => fetchChangellyTransactionDetails({ transactionId }));
  // A switch of wallets closes every screen: not what the user has begun meanwhile, and never from behind the lock.
  if (!isOwnerInUse(context) || screenOnTop(context.navigation) !== screen) return;
  const mover = goToWallet(changellyTransaction.payoutAddress, context);
  if (mover) typedNavigate(mover, 'ChangellyOrder', { changellyTransaction });
  else showError(context, t('order.paysOther'));
}

/** Gives what moves on from that wallet's home. Null for an address that is none of the user's. */
function goToWallet(text: string, { owner, isLedger, navigation, network }: LinkContext) {
  const address = parseAddress(text);
  if (owner && address?.equals(owner)) return navigation.base;
  const named = text ? findNamedWallet(text, currentAccounts()) : undefined;
  if (named) {
    if (named.isSelected && !isLedger) return navigation.base;
    if (!switchWallet(named.account, network)) return null;
    // The screen that took the link goes with its wallet's home.
    navigation.navigateAndReplaceHome();
    return navigationRef;
  }
  const accounts = rootStore().get(listedLedgerWalletsAtom);
  const hardware = address && accounts.find((account) => parseAddress(account.address)?.equals(address));
  if (!hardware) return null;
  rootStore().set(selectLedgerAccount, hardware);
  navigation.navigateLedgerApp();
  return navigationRef;
}
