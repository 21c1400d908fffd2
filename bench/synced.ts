/*
 * Measures an address book of 1000 contacts kept in an Automerge document: its saved size, the
 * time to open it, the bytes an edit adds, and what one change costs when 50 components use the
 * book. The first half works on the document alone. The second stores the same bytes for an
 * account, renders the components in a simulated window against a localnet, and applies the same
 * rename through the hook's setter.
 */
import { Window } from 'happy-dom';
import type { AddressBook } from '@/core/addressBook/contacts';
import type { Edit } from '@/core/synced/AutomergeValue';
import { Address } from '@/ton/address';
import { startLocalnet } from '../localnet/start';
import '../scripts/browserSide';
import { row } from './shared/report';

const CONTACTS = 1000;
const COMPONENTS = 50;

const localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
// The service address and the window must be set before any app module or React DOM loads. That is
// why the imports below are dynamic: static ones would run first.
process.env.EXPO_PUBLIC_SERVICE_URL = localnet.urls.service;
const window = new Window();
Object.assign(globalThis, { window, document: window.document });

const { createElement } = await import('react');
const { createRoot } = await import('react-dom/client');
const { QueryClientProvider } = await import('@tanstack/react-query');
const { AutomergeValue } = await import('@/core/synced/AutomergeValue');
const { writeValue } = await import('@/core/synced/storedValue');
const { useAddressBook } = await import('@/core/addressBook/AddressBookLoader');
const { putContact } = await import('@/core/addressBook/contacts');
const { setAppState } = await import('@/core/appState/appState');
const { queryClient } = await import('@/sync/cache/queryClient');
const { WalletVersions } = await import('@/ton/wallets/versions');

row('', 'measured', 'expected');

const network = { isTestnet: false };
/**
 * The low byte of the index fills the first 16 bytes, the rest of it the last 16. Index 500 gives
 * 16 times 244 and 16 times 1, so indexes beyond 255 stay distinct.
 */
const addressOf = (index: number) => new Address(0, new Uint8Array(32).fill(index).fill(index >> 8, 16)).toString();
const notes = (value: string) => [{ key: 'notes', value }];

const book = AutomergeValue.fromEmpty<AddressBook>((empty) => {
  Object.assign(empty, { denyList: {}, contacts: {}, fields: {} });
});
for (let index = 0; index < CONTACTS; index++) {
  const contact = { name: `Contact ${index}`, fields: notes(`We met at conference ${index}`) };
  book.update((draft) => putContact(draft, addressOf(index), contact, network));
}
const saved = book.save();
row('Saved bytes for each byte of JSON', (saved.length / JSON.stringify(book.getDoc()).length).toFixed(2), 1.3);

const start = performance.now();
const opened = AutomergeValue.fromExisting<AddressBook>(saved);
// Reading the document belongs to the timing, so work put off until the first read would count as
// well.
opened.getDoc();
row('Opening, in milliseconds', (performance.now() - start).toFixed(0), 25);
const rename: Edit<AddressBook> = (draft) => putContact(draft, addressOf(500), { name: 'Anna', fields: [] }, network);
opened.update(rename);
row('Bytes that one edit adds after a fresh opening', opened.save().length - saved.length, 23);

const key = new Uint8Array(64).fill(1);
const address = new Address(0, key.subarray(32));
const account = { address, addressString: address.toString(), publicKey: key.subarray(32), secretKeyEnc: key };
setAppState({ addresses: [{ ...account, utilityKey: key, version: WalletVersions.v4R2 }], selected: 0 }, false);
// The book is stored under the utility key of the selected account before anything renders, so the
// components can find it.
await writeValue({ utilityKey: key, network, name: 'addressbook-v1' }, saved, 0);

const counts = { draws: 0, decodings: 0 };
const { fromExisting } = AutomergeValue;
// The wrapper is set after the opening timed above, so it counts only decodings that the app asks
// for.
AutomergeValue.fromExisting = (bytes) => {
  counts.decodings++;
  return fromExisting(bytes);
};
let shown: string | undefined;
let update: ReturnType<typeof useAddressBook>[1];
function Name() {
  const [{ contacts }, set] = useAddressBook();
  counts.draws++;
  shown = contacts[addressOf(500)]?.name;
  // The setter is handed out of the component, so that the change can be made from outside React.
  update = set;
  return shown;
}

async function until(isTrue: () => boolean): Promise<void> {
  while (!isTrue()) await new Promise((done) => setTimeout(done, 10));
  // What follows a change has followed by then.
  await new Promise((done) => setTimeout(done, 200));
}
const names = Array.from({ length: COMPONENTS }, (_, index) => createElement(Name, { key: index }));
const root = createRoot(window.document.body as unknown as HTMLElement);
root.render(createElement(QueryClientProvider, { client: queryClient }, names));
await until(() => shown === 'Contact 500');

// The answer is dropped and the counters set to zero, which leaves the first loading out of the
// figures.
await localnet.control.requests();
Object.assign(counts, { draws: 0, decodings: 0 });
await update!(rename);
await until(() => shown === 'Anna');
const requests = Object.values(await localnet.control.requests()).reduce((sum, count) => sum + count, 0);
row(`One change, used by ${COMPONENTS} components: decodings`, counts.decodings, 1);
// 50 draws among 50 components give 1. At 100, each would have been drawn twice.
row(`One change, used by ${COMPONENTS} components: draws of each`, counts.draws / COMPONENTS, 1);
row('One change: requests', requests, 2);

root.unmount();
await localnet.close();
