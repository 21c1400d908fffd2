import { useQuery } from '@tanstack/react-query';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useOwner } from '@/sync/card/polling';
import { useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { nuvelaProfileQuery } from '@/sync/card/useNuvelaProfile';

export interface ChatUser {
  userId: string | undefined;
  /** Reads are tried for ever, so it ends with the first failure. */
  isLoading: boolean;
  /** Network and address. */
  walletKey: string;
  /** Network, address and user id: a conversation ends when one of them changes. */
  conversationKey: string;
}

/** Who the current wallet's holder is to the assistant. */
export function useChatUser(): ChatUser {
  const network = useNetwork();
  const owner = useOwner(useScreenAccount()?.address);
  const enabled = !!useNuvelaAccountStatus(owner)?.token;
  const { data, isPending, failureCount } = useQuery({ ...nuvelaProfileQuery(owner, network), enabled });
  const userId = data?.userId || undefined;
  const walletKey = `${network.isTestnet} ${owner}`;
  return {
    userId,
    walletKey,
    isLoading: isPending && failureCount === 0,
    conversationKey: `${walletKey} ${userId}`,
  };
}
