import { useEffect, useEffectEvent, useState } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { frontScreen } from '@/navigation/frontScreen';
import { loadDeviceKey } from '@/platform/deviceKey';
import { remoteSessionsIn, useAppsConnections } from '@/sync/tonconnect/connectedApps';
import { connectionsMapAtom, getLastEventId, rereadConnections } from '@/sync/tonconnect/stores';
import { useToaster } from '@/ui/feedback/Toasts';
import { type BridgeEvent, createBridgeStream } from '../data/bridgeStream';
import { handleMessage } from '../data/handleMessage';
import { keptAnswers } from '../data/keptAnswers';
import { askedWallet } from '../data/remoteRequest';
import { defaultTtl } from '../data/sendTonConnectResponse';
import { endOldSessions } from '../data/sessions';

/** Keeps one stream from the bridge open for all remote sessions of the selected wallet. Draws nothing. */
export function TonconnectWatcher(): null {
  const account = useSelectedAccount();
  const address = account?.addressString;
  const network = useNetwork();
  const connections = useAppsConnections();
  const toaster = useToaster();
  const [listen] = useState(() => createBridgeStream());

  useEffect(() => {
    const catchUp = () => {
      keptAnswers.takeUp();
      void Promise.resolve(loadDeviceKey()).then(rereadConnections);
    };
    catchUp();
    return onReturn(catchUp);
  }, []);

  // Bound when a stream opens: its events belong to that wallet, whichever is selected when they come.
  const intakeOfWallet = useEffectEvent(() => {
    const wallet = account && askedWallet(account, network);
    const showError = (message: string) => (frontScreen()?.toaster ?? toaster).show({ message, type: 'error' });
    return (event: BridgeEvent) => wallet && handleMessage(event, wallet, showError);
  });

  // Of all wallets, since a link reaches each. Not at each change of the connections: one that is being made may still be
  // taken back.
  useEffect(() => {
    for (const wallet of Object.keys(rootStore().get(connectionsMapAtom))) void endOldSessions(wallet);
  }, []);

  useEffect(() => {
    const sessionIds = remoteSessionsIn(connections).map(({ sessionKeyPair }) => sessionKeyPair.publicKey);
    if (!address || sessionIds.length === 0) return;
    const lastEventId = () => getLastEventId(address, defaultTtl);
    const listener = { sessionIds, lastEventId, onEvent: intakeOfWallet() };
    let closing = new AbortController();
    void listen(listener, closing.signal);
    // The system cuts the connections of an app in the background without a word, and the user comes back for a request.
    const stop = onReturn(() => {
      closing.abort();
      closing = new AbortController();
      void listen(listener, closing.signal);
    });
    return () => {
      stop();
      closing.abort();
    };
  }, [address, connections, listen]);

  return null;
}
