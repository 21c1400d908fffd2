/*
 * Builds the two globals through which a page asks the app and gets answers by id. A call keeps
 * its callback under a new id and posts the request with it; __response finds the callback by the
 * answer's id and removes it before running it, so a second answer with that id does nothing. With
 * 0 and 1 waiting, an answer to 1 leaves 0 in place.
 */
import type { EdgeInsets } from 'react-native-safe-area-context';
import { toScriptLiteral } from '@/tonconnect/pageScript';
import { mainButtonAPI, statusBarAPI } from './controlInterfaces';
import { defineGlobal } from './defineGlobal';

/** Who the wallet is, with the proof that it has admitted the page's domain. Keys and signatures are in Base64. */
export interface InjectSourceConfig {
  version: 1;
  platform: 'ios' | 'android';
  platformVersion: string | number;
  network: 'testnet' | 'mainnet';
  address: string;
  publicKey: string;
  walletConfig: string;
  walletType: string;
  /**
   * With time and subkey, this has the shape that createDomainSignature returns: the time beside
   * it is the proof's, the one inside subkey is the key's.
   */
  signature: string;
  time: number;
  subkey: { domain: string; publicKey: string; time: number; signature: string };
}

/**
 * Its fields become members of the global itself, next to call and __response, so a field with
 * either name would be overwritten.
 */
export interface QuillonBridgeConfig {
  platform: 'android' | 'ios' | 'other';
  wallet: { address: string; publicKey: string };
  version: 1;
  network: 'testnet' | 'mainnet';
  theme: 'light' | 'dark';
}

/** Each request has an id, and its answer may overtake others. */
const requestChannel = (name: string, members: string) =>
  defineGlobal(
    name,
    `
  var nextId = 0;
  var callbacks = Object.create(null);
  var members = ${members};
  members.call = function (name, args, callback) {
    var id = nextId++;
    callbacks[id] = callback;
    post(name, args, id);
  };
  members.__response = function (answer) {
    var callback = answer && typeof answer.id === 'number' && answer.data && callbacks[answer.id];
    if (!callback) return;
    delete callbacks[answer.id];
    callback(answer.data);
  };
  return members;`,
  );

/**
 * The additional text is closed by a new line and a semicolon, so that a comment or an unended
 * statement at its end doesn't swallow the next piece.
 */
interface InjectSource {
  config: InjectSourceConfig;
  safeArea: EdgeInsets;
  additionalInjections?: string;
  useMainButtonAPI?: boolean;
  useStatusBarAPI?: boolean;
}

/** Gives a page "quillon-x". */
export const createInjectSource = ({ config, safeArea, ...more }: InjectSource): string =>
  [
    more.additionalInjections && `${more.additionalInjections}\n;`,
    more.useMainButtonAPI && mainButtonAPI,
    more.useStatusBarAPI && statusBarAPI(safeArea),
    requestChannel('quillon-x', `{ __IS_QUILLON_X: true, config: Object.freeze(${toScriptLiteral(config)}) }`),
    'true;',
  ]
    .filter(Boolean)
    .join('\n');

/** Gives a page "quillon-bridge". */
export const quillonBridgeSource = (config: QuillonBridgeConfig): string =>
  `${requestChannel('quillon-bridge', toScriptLiteral({ ...config, __QUILLON_BRIDGE_AVAILIBLE: true }))}true;`;
