import { useNavigation, useNavigationState } from '@react-navigation/native';
import { type ReactNode, useEffect, useReducer } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useAppMode } from '@/core/preferences/appMode';
import type { HomeTabs, LedgerTabs } from '@/navigation/routes';
import { useChatUser } from '@/screens/chat/data/useChatUser';
import { Freeze } from '@/ui/components/Freeze';

/** In cards mode these hold a web page each, which goes when they are left. */
const webTabs: readonly string[] = [
  'Transactions',
  'More',
  'LedgerTransactions',
  'LedgerSettings',
] satisfies (keyof (HomeTabs & LedgerTabs))[];

/** `useIsFocused` would be false below a sheet too, where the tab is still in sight. */
function useIsOnTop(name: string): boolean {
  const navigation = useNavigation();
  // When the tab on top goes, the hook below hears of it before the navigator has stored that, and not again afterwards.
  const [, drawAnew] = useReducer((count: number) => count + 1, 0);
  useEffect(() => navigation.addListener('state', drawAnew), [navigation]);
  return useNavigationState(({ routes, index }) => routes[index]?.name === name);
}

/** A tab that isn't on top stands still until it is again. */
export function TabContent({ name, children }: { name: string; children: ReactNode }) {
  const [isWallet] = useAppMode(useScreenAccount()?.address);
  const isOnTop = useIsOnTop(name);
  if (!isOnTop && !isWallet && webTabs.includes(name)) return null;
  return <Freeze freeze={!isOnTop}>{children}</Freeze>;
}

/** A tab that stands still would not hear of the next wallet, and would stay connected as the last. */
export function ChatTabContent({ children }: { children: ReactNode }) {
  return (
    <TabContent key={useChatUser().conversationKey} name="AIChatTab">
      {children}
    </TabContent>
  );
}
