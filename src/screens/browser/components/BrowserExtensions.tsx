/*
 * Lists the selected account's apps from `useWalletApps`, with separate rows for the two kinds
 * because they open and end differently. An installed app goes to a route chosen by its domain key
 * and is removed from the extensions. A connected one opens through `openWebApp` and is
 * disconnected for this account's address. Both kinds leave the looks and the confirmation to
 * `ConnectionButton`.
 */
import type { WalletAccount } from '@/core/appState/appState';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { domainOf } from '@/core/links/domains';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { type Extension, useRemoveExtension } from '@/sync/apps/extensions';
import { useAppData } from '@/sync/apps/useAppData';
import type { ConnectedApp } from '@/tonconnect/connectRecords';
import { disconnectApp } from '../../tonconnect/data/sessions';
import { getDomainKey } from '../../webview/data/domainKeys';
import { openWebApp } from '../data/openWebApp';
import { useWalletApps } from '../data/useWalletApps';
import { ConnectionButton } from './ConnectionButton';
import { EmptyPane } from './EmptyPane';
import { type PaneProps, PaneScroll } from './PaneScroll';

/** The selected wallet's installed apps of the older protocol, then those that are connected over TON Connect. */
export function BrowserExtensions({ onScroll }: PaneProps) {
  const account = useSelectedAccount();
  const { installed, connected, isRead } = useWalletApps();
  if (!account || installed.length + connected.length === 0) {
    // Until the apps have been read, the null text makes `EmptyPane` show a loading sign instead
    // of claiming that there are none.
    return <EmptyPane scene="extensions" text={isRead ? t('auth.noExtensions') : null} onScroll={onScroll} />;
  }
  return (
    <PaneScroll onScroll={onScroll} spaceBelow={256}>
      {installed.map(([key, extension]) => (
        <InstalledRow key={key} extension={extension} account={account} />
      ))}
      {connected.map(([key, app]) => (
        <ConnectedRow key={key} app={app} account={account} />
      ))}
    </PaneScroll>
  );
}

function InstalledRow({ extension: { url, title }, account }: { extension: Extension; account: WalletAccount }) {
  const navigation = useTypedNavigation();
  const remove = useRemoveExtension();
  // Empty titles are passed over too: with '' in the app data and "Shop" in the extension, the row
  // says "Shop". The address is the last resort, so the row has some name even before the app data
  // arrives.
  const name = useAppData(url)?.title || title || url;

  // An account that holds a key for this host goes to the app itself, any other to the
  // installation. A url without a recognisable host makes the press do nothing.
  const open = () => {
    const host = domainOf(url);
    // Domain keys stay on their device, while the list reaches all.
    if (host) navigation.navigate(getDomainKey(host, account.address) ? 'App' : 'Install', { url });
  };
  // A long press asks to revoke here as well as a swipe; connected rows offer the swipe alone.
  return <ConnectionButton name={name} url={url} onPress={open} onRevoke={() => remove(url)} revokesOnLongPress />;
}

/**
 * The manifest's address goes along so that its icon can serve while there is no app data. An
 * empty name is passed to the page as no title at all.
 */
function ConnectedRow({ app: { name, url, manifestUrl }, account }: { app: ConnectedApp; account: WalletAccount }) {
  const navigation = useTypedNavigation();
  return (
    <ConnectionButton
      name={name}
      url={url}
      manifestUrl={manifestUrl}
      onPress={() => openWebApp(navigation, { url, title: name || undefined })}
      onRevoke={() => disconnectApp(account.addressString, url)}
    />
  );
}
