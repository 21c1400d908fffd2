import { useEffect, useState } from 'react';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { backoff } from '@/core/calls/backoff';
import { useNetwork } from '@/core/network';
import type { LedgerOrder, OrderMessage } from '@/navigation/params/transfer';
import { chainNow } from '@/sync/blocks/chainClock';
import { lastBlock } from '@/sync/blocks/lastBlock';
import { useAccountLite } from '@/sync/chain/accountLite';
import { type ChainConfig, useConfig } from '@/sync/chain/chainConfig';
import { tonClient } from '@/sync/chain/clients';
import { Address } from '@/ton/address';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import type { WalletState } from '@/ton/wallets/walletState';
import { buildLedgerTransfer } from '../../data/buildLedgerTransfer';
import { buildTransfer } from '../../data/buildTransfer';
import { estimateFees } from '../../data/estimateFees';
import { fetchWalletState } from '../../data/fetchWalletState';
import { draftOf } from '../../data/ledgerDraft';

/** A wallet as it was at `time`, in unix seconds. */
type Sender = WalletState & { address: Address; time: number };

/**
 * The fee of a message in nanotons; `text` is its comment if it has no payload. Null without a message, until prices and
 * wallet have been read, and for a message that can't be built. Typing asks no server.
 */
export function useEstimation(
  message: OrderMessage | LedgerOrder | null,
  text: string,
  account: ScreenAccount,
): bigint | null {
  const { isTestnet } = useNetwork();
  const config = useConfig();
  const sender = useSender(account.address);
  const wallet = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  return message && config && sender && feeOf(wallet, message, text, config, sender);
}

function feeOf(
  wallet: WalletContract,
  message: OrderMessage | LedgerOrder,
  text: string,
  config: ChainConfig,
  sender: Sender,
): bigint | null {
  try {
    // A device writes even a small body into a cell of its own, which costs more.
    const transfer =
      'type' in message
        ? buildLedgerTransfer(wallet, draftOf(message, Address.parse(message.target), { seqno: sender.seqno, now: 0 }))
        : buildTransfer({ wallet, messages: [message], text }, sender);
    return estimateFees(config, transfer, sender, sender.time);
  } catch {
    return null;
  }
}

/** Read again whenever the account has been. The last answer stands meanwhile, unless it is another wallet's. */
function useSender(address: Address): Sender | null {
  const network = useNetwork();
  const block = useAccountLite(address)?.block;
  const [sender, setSender] = useState<Sender | null>(null);
  useEffect(() => {
    if (block === undefined) return;
    const reading = new AbortController();
    const { signal } = reading;
    const read = async () => fetchWalletState(tonClient(network), await lastBlock(network), address);
    backoff('simple-transfer', read, { signal }).then(
      (state) => signal.aborted || setSender({ ...state, address, time: chainNow() / 1000 }),
      // Only leaving ends the attempts.
      () => {},
    );
    return () => reading.abort();
  }, [address, network, block]);
  return sender?.address.equals(address) ? sender : null;
}
