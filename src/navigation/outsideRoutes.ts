import { z } from 'zod';
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { t } from '@/i18n/t';
import type { NuvelaAppParams } from './params/card';
import type { RouteName } from './routes';
import type { TypedNavigation } from './typedNavigation';

/** What entries need to know of features, which this folder can't import. */
export interface OutsideRouteNeeds {
  /** Whether the address belongs to a web app that the selected wallet is connected to. */
  isConnectedApp(url: string): boolean;
  /** Opens a page of the card service as a link does: through the landing and the app lock's set-up where they are due. */
  openCardRoute(navigation: TypedNavigation, target: NuvelaAppParams): void;
}

let needs: OutsideRouteNeeds = { isConnectedApp: () => false, openCardRoute: () => {} };

/** Call it once at the start. */
export function setOutsideRouteNeeds(given: OutsideRouteNeeds): void {
  needs = given;
}

/** Gives what opens the route, or null when it refuses the parameters. */
type Entry = (params: unknown) => ((navigation: TypedNavigation) => void) | null;

const entry =
  <Params>(schema: z.ZodType<Params>, open: (navigation: TypedNavigation, params: Params) => void): Entry =>
  (params) => {
    const read = schema.safeParse(params ?? {});
    return read.success ? (navigation) => open(navigation, read.data) : null;
  };

/** None of their parameters is taken. */
const plainRoutes = [
  'Contacts',
  'Currency',
  'Theme',
  'Language',
  'Security',
  'SpamFilter',
  'SelectNuvelaMainAccount',
  'Swap',
] as const satisfies RouteName[];

const isOnLedger = () => getLedgerSelected() !== undefined;

const query = z.record(z.string(), z.string()).default({});

const cardTarget = z.discriminatedUnion('type', [
  z.object({ type: z.enum(['accounts', 'create', 'invite', 'invitation', 'settings']) }),
  z.object({ type: z.enum(['account', 'prepaid', 'card', 'createCard', 'transaction', 'topup']), id: z.string() }),
  z.object({ type: z.literal('transactions'), query }),
  z.object({ type: z.literal('path'), path: z.string(), query }),
]);

/**
 * Never a route that sends, signs, buys, shows the phrase or removes a wallet, and no developer screen. Nor the card
 * service's landing, whose `endpoint` may ask for proofs, or its exchanges page, which shows any address as the user's.
 */
const outsideRoutes = new Map<string, Entry>([
  ...plainRoutes.map((route) => [route, entry(z.object({}), ({ navigate }) => navigate(route))] as const),
  // For the account in use. With an address from outside they would show it as the user's.
  ['Receive', entry(z.object({}), ({ navigateReceive }) => navigateReceive(undefined, isOnLedger()))],
  [
    'ReceiveAssets',
    entry(z.object({}), ({ navigateReceiveAssets }) =>
      navigateReceiveAssets({ title: t('wallet.actions.receive') }, isOnLedger()),
    ),
  ],
  [
    'ConnectApp',
    entry(z.object({ url: z.string().refine((url) => needs.isConnectedApp(url)) }), ({ navigate }, params) =>
      navigate('ConnectApp', params),
    ),
  ],
  ['Nuvela', entry(cardTarget, (navigation, target) => needs.openCardRoute(navigation, target))],
]);

/** The one way from a route's name in outside text to a screen. False when nothing opens. */
export function openOutsideRoute(navigation: TypedNavigation, name: string, params: unknown): boolean {
  const open = outsideRoutes.get(name)?.(params);
  open?.(navigation);
  return !!open;
}
