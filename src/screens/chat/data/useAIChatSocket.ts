import { useEffect, useState, useSyncExternalStore } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { useLanguage } from '@/i18n/language';
import { getNuvelaToken, subscribeToNuvelaTokens } from '@/sync/card/nuvelaToken';
import { useOwner } from '@/sync/card/polling';
import { type ChatOptions, ChatSession } from './ChatSession';
import { createAIChatSocket } from './createAIChatSocket';

/** Connects the session whenever the wallet has a token, and anew for each new one. Gives what ends that. */
function followToken(session: ChatSession, walletAddress: string, isTestnet: boolean): () => void {
  let token: string | null | undefined;
  const follow = () => {
    const stored = getNuvelaToken(walletAddress);
    if (stored === token) return;
    token = stored;
    session.attach(token ? createAIChatSocket({ isTestnet, token, walletAddress }) : null);
  };
  follow();
  // In the background the client soon gives up.
  const ends = [subscribeToNuvelaTokens(follow), onReturn(session.connect)];
  return () => {
    for (const end of ends) end();
    session.attach(null);
  };
}

/** One conversation for the life of the caller, whose key is the `conversationKey` of `useChatUser`. */
export function useAIChatSocket(options: Omit<ChatOptions, 'language'>) {
  const { isTestnet } = useNetwork();
  const address = useOwner(useScreenAccount()?.address);
  const [language] = useLanguage();
  const [session] = useState(() => new ChatSession({ ...options, language }));
  // A tab that is behind isn't drawn and loses its layout effects. This one stays, and hears of tokens by itself.
  useEffect(() => followToken(session, address, isTestnet), [session, address, isTestnet]);

  const state = useSyncExternalStore(session.subscribe, session.get);
  const { sendMessage, sendReply, clearHistory, connect, disconnect } = session;
  return { ...state, sendMessage, sendReply, clearHistory, connect, disconnect };
}
