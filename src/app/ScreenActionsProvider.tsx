/*
 * Gives shared components their moves through context, so that they needn't know the navigator.
 * The moves act on `navigationRef` and need no hooks, so they stand outside the component;
 * `markAsSpam` needs the address book and is added on render.
 */
import { StackActions } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { typedNavigate, typedNavigateAndReplaceAll } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { noteUnsent } from '@/sync/shared/useCloudValue';
import { type ScreenActions, ScreenActionsContext } from '@/ui/screenActions';

const moves: ScreenActions = {
  openAlert: (params) => typedNavigate(navigationRef, 'Alert', params),
  openProductsList: (params) =>
    typedNavigate(navigationRef, params.isLedger ? 'LedgerProductsList' : 'ProductsList', params),
  // Replaces the whole stack, so no screen is left to go back to.
  openHome: () => typedNavigateAndReplaceAll(navigationRef, 'Home'),
  openContact(address) {
    // From a tab the contact opens above home, which has to stay.
    const isInTab = navigationRef.getCurrentRoute()?.key !== navigationRef.getRootState()?.routes.at(-1)?.key;
    if (isInTab) typedNavigate(navigationRef, 'Contact', { address });
    else navigationRef.dispatch(StackActions.replace('Contact', { address }));
  },
};

/** Lets shared components move between screens and change the address book. */
export function ScreenActionsProvider({ children }: { children: ReactNode }) {
  // Requires `AddressBookLoader` above this provider.
  const { addToDenyList } = useAddressBookContext();
  const markAsSpam = (address: string) => {
    addToDenyList(address).catch(noteUnsent);
  };
  return <ScreenActionsContext value={{ ...moves, markAsSpam }}>{children}</ScreenActionsContext>;
}
