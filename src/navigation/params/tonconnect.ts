import type { ConnectedApp, ConnectItemReply } from '@/tonconnect/connectRecords';
import type { AppManifest } from '@/tonconnect/manifest';
import type { ConnectEventError, ConnectRequest, RpcAnswer, SignDataPayload } from '@/tonconnect/protocol';

export type TonConnectAuthResult =
  { ok: true; replyItems: ConnectItemReply[] } | { ok: false; event?: ConnectEventError };

/** Holds `r`, `v` and `id`, and whatever else the link does. */
export type ConnectQuery = Readonly<Record<string, string | undefined>>;

/** `page` is the address of the page inside the wallet that has the link. */
export type TonConnectAuthParams =
  | { type: 'qr' | 'link'; query: ConnectQuery; page?: string }
  /** From a page, for the selected wallet. The caller has checked the manifest, and stores the connection. */
  | {
      type: 'callback';
      protocolVersion: number;
      request: ConnectRequest;
      manifest: AppManifest;
      /** Runs before anybody hears of a success. While it raises, there is none. */
      store?: (replyItems: ConnectItemReply[]) => void;
      callback: (result: TonConnectAuthResult) => void;
    };

/** Data to sign that has passed the checks. */
export interface PreparedSignRequest {
  request: { method: 'signData'; params: [SignDataPayload]; id: string };
  app: ConnectedApp;
  /** Of the wallet that was asked, which signs whichever is selected by then. */
  address: string;
}

export interface TonConnectSignParams {
  data: PreparedSignRequest;
  /** Takes the signature or the refusal to the app. Only its first call counts. */
  callback: (answer: RpcAnswer) => void;
}

export interface AuthenticateParams {
  /** Base64. */
  session: string;
  endpoint?: string;
  page?: string;
}

export interface InstallParams {
  url: string;
  title?: string;
  image?: { url: string; blurhash: string } | null;
  callback?: (hasKey: boolean) => void;
}

export interface AppParams {
  url: string;
}

export interface ReviewParams {
  type: 'review' | 'report';
  url: string;
}
