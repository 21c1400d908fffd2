import { accountOnNetwork } from '@/core/appState/accountOnNetwork';
import type { WalletAccount } from '@/core/appState/appState';
import { type BackoffClock, createBackoff, createBackoffFailable } from '@/core/calls/backoff';
import { errorText, logger } from '@/core/log';
import type { Network } from '@/core/network';
import { type TextKey, t } from '@/i18n/t';
import type { Obstacle } from '@/security/removal/obstacle';
import { fetchRestriction } from '@/sync/config/serverConfig';
import type { OpenTransfers, Outcome, TransfersHost } from '@/sync/transfers/createOpenTransfers';
import { Address, parseFriendlyAddress } from '@/ton/address';
import { fetchAccountNow } from '@/ton/client/accountAt';
import type { KeyPair } from '@/ton/keys/sign';
import { isEmpty } from '@/ton/postTransfer';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { paymentText } from '@/ui/transfer/paymentText';
import type { NamedTransfer } from '../../../transfer/data/announceOutcome';
import { buildTransfer, transferTimeout } from '../../../transfer/data/buildTransfer';
import { findObstacle } from './checks';

/** Nanotons. A wallet with no more than this can only be disconnected. */
const SMALLEST_BALANCE = 100_000_000n;
const COMPLETED_MS = 2000;
const mainnet: Network = { isTestnet: false };
const notes = logger('deletion');

/** Account and network are those of the screen's opening. */
export interface Deletion {
  account: WalletAccount;
  network: Network;
  /** As it was typed. */
  recipient: string;
  /** The user has left. Before the first post that cancels everything; after it the sweep goes on and the wallet stays. */
  signal: AbortSignal;
}

export interface DeletionHost extends Pick<TransfersHost, 'client'> {
  clock: BackoffClock;
  openTransfers: Pick<OpenTransfers, 'prepareSigning' | 'post'>;
  /** False for an account of the user's own at the card service that is closed, or for tokens. */
  takesCoins(recipient: Address): boolean;
  needsMemo(recipient: Address): boolean;
  /** Whether the address passes for one that the user knows. */
  isImpostor(recipient: Address): boolean;
  confirm(title: TextKey): Promise<boolean>;
  /** Null when the user gives up. */
  authenticate(): Promise<KeyPair | null>;
  /** The wallet is empty, and will be forgotten in a moment if it stays so. */
  onCompleted(): void;
  forgetWallet(address: Address): void;
}

export type DeletionEnd =
  | { type: 'deleted' | 'declined' | 'notAuthenticated' }
  | ({ type: 'stopped' } & Obstacle)
  | { type: 'unswept'; outcome: Exclude<Outcome, { status: 'sent' }>; transfer: NamedTransfer };

/**
 * Sends all coins of a wallet away with one transfer, and forgets it once the chain shows it empty. Raises the signal's
 * reason, and what `openTransfers` raises.
 *
 * It signs once and never starts again by itself: only the user can say that what has arrived since shall go too. The
 * account stays on the chain. Destroyed, it would begin anew at number 0 and take its first request again, from anybody:
 * one from another app may never expire, and would pay out of what comes later.
 */
export async function deleteWallet(deletion: Deletion, host: DeletionHost): Promise<DeletionEnd> {
  const { account, network, signal } = deletion;
  const obstacle = (await findObstacle(account, network)) ?? (await findMainnetFunds(deletion, host));
  signal.throwIfAborted();
  if (obstacle) return { type: 'stopped', ...obstacle };

  const recipient = await admitRecipient(deletion, host);
  if (!Address.isAddress(recipient)) return recipient;
  signal.throwIfAborted();
  const keys = await host.authenticate();
  if (!keys) return { type: 'notAuthenticated' };

  const wallet = contractFromPublicKey(account.publicKey, account.version, network.isTestnet);
  const state = await host.openTransfers.prepareSigning(wallet, network, signal);
  if (state.balance <= SMALLEST_BALANCE) {
    const action = t('settings.disconnectWallet');
    return stopped('transfer.error.notEnoughCoins', t('deleteAccount.error.tooEmpty', { action }));
  }
  if (recipient.equals(wallet.address)) return stopped('transfer.error.sendingToYourself');

  const all = { amount: 0n, amountAll: true, payload: null, stateInit: null, bounce: false };
  const transfer = buildTransfer(
    { wallet, messages: [{ ...all, target: recipient.toRawString() }] },
    { ...state, timeout: transferTimeout(state.now), secretKey: keys.secretKey },
  );
  signal.throwIfAborted();
  const record = { fees: 0n, amount: -state.balance, address: recipient, body: null };
  const recipients = host.isImpostor(recipient) ? [] : [recipient];
  const request = { transfer, network, state, record, recipients, isUnlisted: true, dismissed: signal };
  const outcome = await host.openTransfers.post(request);
  if (outcome.status !== 'sent') {
    return {
      type: 'unswept',
      outcome,
      transfer: { ...transfer, payment: paymentText(record, network, wallet.address) },
    };
  }

  const leftOver = await lookAgain(deletion, host, outcome.block);
  if (leftOver) return leftOver;
  host.onCompleted();
  await host.clock.wait(COMPLETED_MS, signal);
  const arrived = await lookAgain(deletion, host, outcome.block);
  if (arrived) return arrived;
  host.forgetWallet(account.address);
  return { type: 'deleted' };
}

const stopped = (title: TextKey, message?: string): DeletionEnd => ({ type: 'stopped', title: t(title), message });

/** The key goes for both networks, and a sweep on testnet moves no real money. */
async function findMainnetFunds({ account, network }: Deletion, host: DeletionHost): ReturnType<typeof findObstacle> {
  if (!network.isTestnet) return null;
  const real = accountOnNetwork(account, false);
  try {
    const obstacle = await findObstacle(real, mainnet);
    if (obstacle?.isUnread) return obstacle;
    const hasFunds = obstacle || (await hasCoins(real.address, mainnet, host));
    return hasFunds ? { title: t('deleteAccount.error.hasFunds'), message: t('deleteAccount.error.onMainnet') } : null;
  } catch (error) {
    notes.warn(errorText(error));
    return { title: t('deleteAccount.error.unread'), isUnread: true };
  }
}

/** Where the coins shall go, or why they won't. */
async function admitRecipient({ recipient, network, signal }: Deletion, host: DeletionHost) {
  const friendly = parseFriendlyAddress(recipient);
  if (!friendly) return stopped('transfer.error.invalidAddress');
  const { address, isTestOnly } = friendly;
  if (!host.takesCoins(address)) return stopped('transfer.error.addressCantReceive');
  if (host.needsMemo(address)) return stopped('transfer.error.memoRequired');

  const retry = createBackoff({ clock: host.clock, onError: (_, error) => notes.warn(errorText(error)) });
  const node = host.client(network);
  const [isRestricted, { account }] = await Promise.all([
    fetchRestriction(),
    retry('transfer', async () => node.getAccountLite((await node.getNewestBlock()).seqno, address), { signal }),
  ]);
  signal.throwIfAborted();
  // Everything goes there.
  if (!isRestricted) return stopped('deleteAccount.error.unread');
  if (isRestricted(address)) return stopped('transfer.error.addressCantReceive');

  const questions = [
    isTestOnly && !network.isTestnet && 'transfer.error.addressIsForTestnet',
    BigInt(account.balance.coins) <= 0n && 'transfer.error.addressIsNotActive',
  ] as const;
  for (const question of questions) {
    signal.throwIfAborted();
    if (question && !(await host.confirm(question))) return { type: 'declined' } as const;
  }
  return address;
}

/**
 * Null when the wallet is seen to hold nothing. The coins come last, so that no wait lies between them and the end. What fails
 * is tried again: the emptied wallet can't be deleted anew.
 */
async function lookAgain(deletion: Deletion, host: DeletionHost, sweptAt: number) {
  const { account, network, signal } = deletion;
  signal.throwIfAborted();
  const look = async () => {
    const obstacle = (await findObstacle(account, network)) ?? (await findMainnetFunds(deletion, host));
    if (obstacle?.isUnread) throw new Error(obstacle.title);
    const hasFunds = obstacle || (await hasCoins(account.address, network, host, sweptAt));
    return hasFunds ? stopped('deleteAccount.error.hasFunds') : null;
  };
  const retry = createBackoffFailable({ clock: host.clock, maxFailureCount: 3, maxDelay: 2000 });
  const end = await retry('look', look, { signal }).catch((error) => {
    notes.warn(errorText(error));
    return stopped('deleteAccount.error.unread');
  });
  signal.throwIfAborted();
  return end;
}

const hasCoins = async (address: Address, network: Network, host: DeletionHost, notBefore?: number): Promise<boolean> =>
  !isEmpty(await fetchAccountNow(host.client(network), address, notBefore));
