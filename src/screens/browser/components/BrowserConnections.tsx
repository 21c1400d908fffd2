/*
 * Lists the apps found in the stored connection references, one row for each group, and revokes
 * all the sessions of a group together. The list is a snapshot in state, read at the start, on
 * focus and after a revocation, so changes to the store in between don't show by themselves.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useState } from 'react';
import { getConnectionReferences } from '@/core/appState/appReferences';
import { t } from '@/i18n/t';
import { groupConnections, revokeSession } from '../data/sessions';
import { useWalletApps } from '../data/useWalletApps';
import { ConnectionButton } from './ConnectionButton';
import { EmptyPane } from './EmptyPane';
import { type PaneProps, PaneScroll } from './PaneScroll';

const readGroups = () => groupConnections(getConnectionReferences());

/** The web apps that the user has signed in to with the older protocol. */
export function BrowserConnections({ onScroll }: PaneProps) {
  const [groups, setGroups] = useState(readGroups);
  const { installed, connected } = useWalletApps();
  useFocusEffect(() => setGroups(readGroups()));

  const revoke = (url: string) => {
    // A sign-in may have ended since the list was read.
    const group = readGroups().find((group) => group.url.toLowerCase() === url.toLowerCase());
    // A group that is gone leaves nothing to revoke, and the list is just read again. If a key
    // throws, the later keys and the new reading are skipped, and `ConnectionButton` tells the
    // user.
    for (const key of group?.keys ?? []) revokeSession(key);
    setGroups(readGroups());
  };

  if (groups.length === 0) {
    // Without sessions here, the text depends on whether the other pane has any apps to point to.
    const hasOthers = installed.length + connected.length > 0;
    const text = t(hasOthers ? 'auth.appsInExtensions' : 'auth.noApps');
    return <EmptyPane scene="connections" text={text} onScroll={onScroll} />;
  }
  return (
    <PaneScroll onScroll={onScroll} spaceBelow={64}>
      {groups.map(({ name, url }) => (
        <ConnectionButton key={url} name={name} url={url} onRevoke={() => revoke(url)} />
      ))}
    </PaneScroll>
  );
}
