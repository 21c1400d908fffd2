import { sha256 } from '@noble/hashes/sha2.js';
import { atomWithLazy } from 'jotai/utils';
import type { WalletAccount } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { findSession } from '@/sync/tonconnect/connectedApps';
import { getServedRequests, noteServedRequest } from '@/sync/tonconnect/stores';
import type { Address } from '@/ton/address';
import { toBase64, toHex, utf8 } from '@/ton/bytes';
import type { AskedWallet } from '@/tonconnect/checks';
import type { ConnectedApp, PendingConnectRequest, RemoteConnection } from '@/tonconnect/connectRecords';
import type { Question } from '@/tonconnect/protocol';
import { maxMessagesOf } from './deviceInfo';
import { keptAnswers } from './keptAnswers';
import { dropRequests } from './pendingRequests';
import type { SealedResponse } from './sendTonConnectResponse';
import type { Channel } from './serveRequest';
import { sealFor, sendTo } from './sessions';

export const askedWallet = (
  { address, version }: Pick<WalletAccount, 'address' | 'version'>,
  { isTestnet }: Network,
): AskedWallet => ({ address, isTestnet, maxMessages: maxMessagesOf(version) });

/** Under this text its apps and requests are kept. */
export const addressOf = ({ address, isTestnet }: { address: Address } & Network): string =>
  address.toString({ testOnly: isTestnet });

const ways = {
  bridge: { declineText: 'Wallet declined request', place: 'useHandleMessage' },
  link: { declineText: 'Wallet declined the request', place: 'tryResolveTonconnectRequest' },
};
type Way = keyof typeof ways;

/** The requests that a screen has taken and not answered yet. A reboot ends those screens, and empties this. */
const openRequestsAtom = atomWithLazy(() => new Map<string, Way>());

interface Arrival {
  way: Way;
  wallet: AskedWallet;
  app: ConnectedApp;
  session: RemoteConnection;
  question: Question;
  showError(message: string): void;
}

/**
 * A request of a remote session, which is answered over the bridge whichever way it came. An app may send it both ways, in
 * either order and with a restart between: it is still one request.
 */
export function remoteRequest({ way, wallet, app, session, question, showError }: Arrival) {
  const address = addressOf(wallet);
  const { id, method, params } = question;
  const name = `${session.sessionKeyPair.publicKey}/${id}`;
  const markOf = (by: Way) => `${by}:${toBase64(sha256(utf8.encode(`${name}/${params[0]}`)).subarray(0, 12))}`;
  const open = rootStore().get(openRequestsAtom);
  let isOpenHere = false;
  const prepared: (() => void)[] = [];
  let sealedRefusal: SealedResponse | undefined;

  /** Without its session it can't come again, and the wallet may have been deleted. */
  const markServed = () => {
    if (findSession(address, session.clientSessionId)) noteServedRequest(address, markOf(way));
  };
  // A link's text may be written otherwise. On the bridge, another text under a used id is another request.
  const isThis = (waiting: PendingConnectRequest) =>
    waiting.from === session.clientSessionId &&
    waiting.id === id &&
    (way === 'link' || waiting.params[0] === params[0]);

  const channel: Channel = {
    wallet,
    app,
    declineText: ways[way].declineText,
    showError,
    logFault: (error) => captureError(error, `${ways[way].place}:${method}`, { requestId: id }),
    drop() {
      dropRequests(address, isThis);
      markServed();
    },
    prepare(message, answer, refusal) {
      sealedRefusal ??= sealFor(session, refusal);
      prepared.push(keptAnswers.prepare(toHex(message.hash()), sealFor(session, answer), sealedRefusal));
    },
    answer(answer) {
      if (isOpenHere) open.delete(name);
      sendTo(session, answer);
      for (const forget of prepared) forget();
    },
  };
  return {
    channel,
    /** The way by which a screen has it now. */
    openedBy: () => open.get(name),
    /** Until it is answered. */
    markOpen(): void {
      isOpenHere = true;
      open.set(name, way);
    },
    /** Whether it was paid or answered after coming that way. */
    wasServed: (by: Way) => getServedRequests(address).includes(markOf(by)),
    markServed,
  };
}
