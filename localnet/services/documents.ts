import { z } from 'zod';
import app from '../../package.json' with { type: 'json' };
import { browserListings, nuvelaBrowserListings } from '../browser/listings';
import { appOrigin } from '../hosts';
import { networkInPath, readBody } from '../requests';
import { type Call, networkOf, service } from '../service';
import type { NetworkName } from '../world';
import { knownJettons } from './jettons';

const replaceable = z.object({
  name: z.enum(['appConfig', 'versions', 'config', 'knownJettons', 'browserListings', 'nuvelaBrowserListings']),
  network: z.enum(['mainnet', 'testnet']).optional(),
  value: z.unknown().optional(),
});
type Replaceable = z.infer<typeof replaceable>;

interface State {
  /** What stands in place of the usual documents: whatever a test wants to be answered. */
  replaced: Map<string, unknown>;
  startedAt: number;
}

const appConfig = {
  txTimeout: 60,
  features: { swap: true, ethena: true, trackViews: true },
  resources: { ethena: appOrigin('ethena') },
  changelly: { minAmount: 31, minAmountCurrency: 'usd' },
};

function versions({ state: { startedAt }, origin }: Call<State>) {
  const { version } = app;
  const entry = (store: string) => ({ critical: version, latest: version, url: `${origin}/store/${store}` });
  return { ios: entry('ios'), android: entry('android'), createdAt: startedAt, updatedAt: startedAt };
}

const documents: Record<Replaceable['name'], (call: Call<State>) => unknown> = {
  appConfig: () => appConfig,
  versions,
  config: () => ({ wallets: { restrict_send: [], spam: [] } }),
  knownJettons: ({ world }) => knownJettons(world),
  browserListings: ({ origin }) => browserListings(origin),
  nuvelaBrowserListings: ({ origin }) => nuvelaBrowserListings(origin),
};

/** The app's configuration is a document of each network; the others are one for both. */
const keyOf = ({ name, network }: { name: Replaceable['name']; network: NetworkName }) =>
  name === 'appConfig' || name === 'versions' ? `${name} ${network}` : name;

const read = (name: Replaceable['name'], call: Call<State>, network: NetworkName = 'mainnet') => {
  const { replaced } = call.state;
  const key = keyOf({ name, network });
  return replaced.has(key) ? replaced.get(key) : documents[name](call);
};

/** What the maker publishes to change the app without a new build. */
export const documentService = service({
  name: 'documents',
  host: 'service',
  state: (world): State => ({ replaced: new Map(), startedAt: world.now() }),
  routes: {
    'GET /appconfig/:network': (call) => read('appConfig', call, networkInPath(call.parameters)),
    'GET /appconfig/versions/:network': (call) => read('versions', call, networkInPath(call.parameters)),
    'GET /config': (call) => read('config', call),
    'GET /known-jettons.json': (call) => read('knownJettons', call),
    'GET /quillon/banners': (call) => read('browserListings', call),
    'GET /quillon/nuvela/banners': (call) => read('nuvelaBrowserListings', call),
  },
  controls: {
    /** Replaces a document, on one network if it has one for each. Without a value the usual one comes back. */
    document: (call: Call<State, Replaceable>) => {
      const { name, value } = readBody(replaceable, call);
      const key = keyOf({ name, network: networkOf(call.body) });
      if (value === undefined) call.state.replaced.delete(key);
      else call.state.replaced.set(key, value);
      return {};
    },
  },
});
