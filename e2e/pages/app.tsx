import { CommonActions, type NavigationState, type PartialState } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import '@/app/setUp';
import { useEffect, useEffectEvent } from 'react';
import { App } from '@/app/App';
import { Navigation } from '@/app/Navigation';
import { getCurrentAddress } from '@/core/appState/appState';
import { useReboot } from '@/core/lifecycle/reboot';
import { getIsTestnet } from '@/core/network';
import { typedNavigate, typedNavigateAndReplaceAll } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { createSimpleLedgerOrder } from '@/navigation/orders/createLedgerOrder';
import type { LedgerOrder, Order, OrderMessage, TransferParams } from '@/navigation/params/transfer';
import type { ParamsOf, RouteName } from '@/navigation/routes';
import { openLink } from '@/platform/links.web';
import { type OutsideCall, outsideCalls } from '@/platform/outside/calls';
import { openNotification, standInNotifications } from '@/platform/outside/notifications.web';
import { supportDesk } from '@/platform/outside/supportChat.web';
import { enrollWallet } from '@/screens/card/enrolment/data/enrollWallet';
import type { NuvelaEnrollResult } from '@/screens/card/enrolment/data/enrolment';
import { blocks } from '@/screens/home/components/blocks';
import { useAddressConfirmationRequest } from '@/screens/requests/data/useAddressConfirmationRequest';
import { loadWalletKeys } from '@/security/keys/walletKeys';
import { currentAccounts, switchWallet } from '@/sync/accounts/namedWallet';
import { allAnswers } from '@/sync/cache/queryClient';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import type { AddressBook } from '@/sync/parties/contacts';
import { Cell } from '@/ton/cell/Cell';
import { RoundButton } from '@/ui/components/RoundButton';
import { observable, useObservable } from '@/ui/feedback/observable';

/** An order as it can be handed into a page: its cells are in Base64. */
export interface OrderToConfirm extends Omit<Order, 'type' | 'messages'>, Omit<TransferParams, 'order' | 'callback'> {
  messages: (Pick<OrderMessage, 'target' | 'amount' | 'extraCurrency'> & { payload?: string })[];
  /** Its answers go to `answers`. */
  withCallback?: boolean;
}

export type ScreenForm = [route: RouteName, form: string];

/** What a test may do from outside that no link or button does yet. Moves pass the lock gate like any other. */
export interface TestHook {
  open<Name extends RouteName>(route: Name, ...params: ParamsOf<Name>): void;
  replaceAll<Name extends RouteName>(route: Name, ...params: ParamsOf<Name>): void;
  /** Every route in each of its forms in `routeParameters.ts`. */
  forms(): Promise<ScreenForm[]>;
  openForm(form: ScreenForm): Promise<void>;
  /** The route in front, after those around it. */
  inFront(): string[];
  /** What a screen of the open tab does when an answer comes late: it moves in its own stack. */
  openInTab(route: RouteName): void;
  /** A link from another app. */
  openLink(link: string): void;
  /** Taps a notification that came with this data. */
  openNotification(data: unknown): void;
  /** The back key of an Android phone. */
  back(): void;
  /** Selects a wallet under whatever is open, as a link to one of its transactions does. */
  selectWallet(index: number): void;
  /** Signs the selected wallet in at the card service, as its landing would. */
  enrol(passcode: string): Promise<NuvelaEnrollResult>;
  /** Builds the tree anew, as a full reset does. */
  reboot(): void;
  /** Makes a block of home, or the whole app, raise an error whenever it is drawn, until `mend`. */
  breakDown(part: 'block' | 'app'): void;
  mend(): void;
  /** Puts a button on home that asks this address to confirm itself, and says what became of that. */
  offerToAsk(confirmant: string): void;
  support: typeof supportDesk;
  notifications: typeof standInNotifications;
  outsideCalls: OutsideCall[];
  /** Under these keys, as they stand. */
  addContacts(contacts: AddressBook['contacts']): Promise<void>;
  markAsSpam(address: string): Promise<void>;
  /** Names of the root stack's routes, the first one below the others. */
  stack(): string[];
  /** Opens the confirmation, as a web app or a link would. */
  confirm(order: OrderToConfirm): void;
  /** The same for the hardware wallet. Its signed messages go to `signed`, in Base64. */
  confirmOnLedger(message: Pick<LedgerOrder, 'target' | 'amount' | 'app'> & { text?: string; payload?: string }): void;
  answers: boolean[];
  signed: string[];
  /** The query cache's answers, as texts by key. */
  cached(): Record<string, string>;
  /** Asks once more for every answer, and ends when each has come or failed. */
  askAgain(): Promise<void>;
}

declare global {
  var testHook: TestHook;
}

function tabStack() {
  const home = navigationRef.getRootState()?.routes.find(({ name }) => name === 'Home');
  return home?.state?.routes[home.state.index ?? 0]?.state;
}

function frontOf(state: NavigationState | PartialState<NavigationState> | undefined): string[] {
  const route = state?.routes[state.index ?? state.routes.length - 1];
  return route ? [route.name, ...frontOf(route.state)] : [];
}

function confirm({ messages: given, domain, app, validUntil, withCallback, ...params }: OrderToConfirm) {
  const messages = given.map(({ payload, ...message }) => ({
    ...message,
    amountAll: false,
    payload: payload ? Cell.fromBase64(payload) : null,
    stateInit: null,
  }));
  typedNavigate(navigationRef, 'Transfer', {
    ...params,
    order: { type: 'order', messages, domain, app, validUntil },
    callback: withCallback ? (ok) => testHook.answers.push(ok) : undefined,
  });
}

const confirmOnLedger: TestHook['confirmOnLedger'] = ({ payload, ...message }) =>
  typedNavigate(navigationRef, 'LedgerSignTransfer', {
    order: createSimpleLedgerOrder({
      payload: payload ? Cell.fromBase64(payload) : null,
      text: null,
      ...message,
      amountAll: false,
      stateInit: null,
    }),
    text: null,
    callback: (ok) => testHook.answers.push(ok),
    onSigned: (external) => testHook.signed.push(external.toBase64()),
  });

function enrol(passcode: string) {
  const account = getCurrentAddress();
  const openKeys = () => loadWalletKeys(account.secretKeyEnc, passcode);
  return enrollWallet({ account, isTestnet: getIsTestnet(), openKeys });
}

// Only who opens them should wait for the keys that these are made from.
const loadForms = async (): Promise<Record<RouteName, Record<string, ParamsOf<RouteName>[0]>>> =>
  (await import('../support/routeParameters')).routeParameters;

async function forms(): Promise<ScreenForm[]> {
  const routes = Object.entries(await loadForms()) as [RouteName, object][];
  return routes.flatMap(([route, forms]) => Object.keys(forms).map((form): ScreenForm => [route, form]));
}

const openForm = async ([route, form]: ScreenForm) =>
  typedNavigate<RouteName>(navigationRef, route, (await loadForms())[route][form]);

const known = () => allAnswers().filter(({ state }) => state.data !== undefined);

const cached = () => Object.fromEntries(known().map(({ queryHash, state }) => [queryHash, JSON.stringify(state.data)]));

async function askAgain(): Promise<void> {
  const reads = known().map((query) => query.fetch({ ...query.options, retry: false }, { cancelRefetch: true }));
  await Promise.allSettled(reads);
}

const broken = observable<string | null>(null);

function Breakable({ part }: { part: string }) {
  if (useObservable(broken) === part) throw new Error(`The ${part} is broken`);
  return null;
}

function Asker({ confirmant }: { confirmant: string }) {
  const { status, sendRequest } = useAddressConfirmationRequest(confirmant);
  return <RoundButton title={`Ask: ${status}`} action={sendRequest} />;
}

function Hook() {
  const reboot = useReboot();
  const addressBook = useAddressBookContext();
  const newestBook = useEffectEvent(() => addressBook);
  useEffect(() => {
    globalThis.testHook = {
      open: (route, ...params) => typedNavigate(navigationRef, route, ...params),
      replaceAll: (route, ...params) => typedNavigateAndReplaceAll(navigationRef, route, ...params),
      forms,
      openForm,
      inFront: () => frontOf(navigationRef.getRootState()),
      openInTab: (route) => navigationRef.dispatch({ ...CommonActions.navigate(route), target: tabStack()?.key }),
      back: () => navigationRef.goBack(),
      openLink,
      openNotification,
      selectWallet: (index) => switchWallet(currentAccounts().addresses[index]!, { isTestnet: getIsTestnet() }),
      enrol,
      reboot,
      confirm,
      confirmOnLedger,
      answers: [],
      signed: [],
      cached,
      askAgain,
      breakDown(part) {
        broken.set(part);
        if (part !== 'block') return;
        (blocks as unknown[]).unshift({ id: 'broken', component: () => <Breakable part="block" /> });
        reboot();
      },
      offerToAsk(confirmant) {
        (blocks as unknown[]).unshift({ id: 'asker', component: () => <Asker confirmant={confirmant} /> });
        reboot();
      },
      mend: () => broken.set(null),
      support: supportDesk,
      notifications: standInNotifications,
      outsideCalls,
      addContacts: (contacts) => newestBook().update((book) => void Object.assign(book.contacts, contacts)),
      markAsSpam: (address) => newestBook().addToDenyList(address),
      stack: () => navigationRef.getRootState()?.routes.map(({ name }) => name) ?? [],
    };
  }, [reboot]);
  return null;
}

registerRootComponent(() => (
  <App>
    <Navigation />
    <Hook />
    <Breakable part="app" />
  </App>
));
