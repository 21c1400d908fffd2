import { Fragment, type ReactNode, useEffect } from 'react';
import { type ScreenAccount, useScreenAccount } from '@/core/appState/useScreenAccount';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';

/** Gives a card page the account of its route, and begins anew for another. Without one the screen goes back. */
export function CardScreen({ children }: { children: (account: ScreenAccount) => ReactNode }) {
  const { base } = useTypedNavigation();
  const account = useScreenAccount();
  useStatusBarOnFocus();
  useEffect(() => {
    if (!account) closeWhenOnTop(base, () => base.canGoBack() && base.goBack());
  }, [account, base]);
  return account && <Fragment key={account.addressString}>{children(account)}</Fragment>;
}
