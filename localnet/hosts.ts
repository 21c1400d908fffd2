/** The hosts in the order of their ports: 4400, 4401 and so on. A new one goes to the end. */
export const hosts = [
  'service',
  'mainnet',
  'testnet',
  'webApp',
  'page',
  'allowedPage',
  'foreignPage',
  'card',
  'cardStage',
  'extension',
  'search',
  'indexer',
  'dedust',
  'ethena',
  'cardApi',
  'cardApiStage',
  'exchange',
  'buyPage',
  'swapPage',
  'chat',
  'chatStage',
] as const;
export type Host = (typeof hosts)[number];

/** The first of the ports that development builds of the app point to. */
export const APP_PORT = 4400;

/** A host as the app knows it, whatever port it really listens on. For links from one host to another. */
export const appOrigin = (host: Host): string => `http://127.0.0.1:${APP_PORT + hosts.indexOf(host)}`;
