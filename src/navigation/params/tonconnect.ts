export type TonConnectAuthParams =
  | { type: 'qr' | 'link'; query: unknown }
  | { type: 'callback'; protocolVersion: number; request: unknown; callback: (outcome: unknown) => void };

export interface TonConnectSignParams {
  data: unknown;
  callback?: (answer: unknown) => void;
}

export interface AuthenticateParams {
  /** Base64. */
  session: string;
  endpoint?: string;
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
