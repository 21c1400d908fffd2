/*
 * Mounts one plain page inside the app's root component, so that real hooks, stores and sync code
 * can be driven with buttons and read back as text. Each group follows the same loop: a hook
 * supplies a value, a row prints it, and a button or field calls the matching setter, after which
 * the hook renders the group again. Wallets come first because installing a web app needs a
 * selected account, and the wallet name is tied to the current address. The groups pass nothing to
 * each other directly; what they share lives in app state, the persisted stores and the query
 * cache.
 */
import { skipToken, useQuery } from '@tanstack/react-query';
import { registerRootComponent } from 'expo';
import { useAtom } from 'jotai';
import { type ReactNode, useState } from 'react';
import { ScrollView, Text, TextInput, View } from 'react-native';
import { App } from '@/app/App';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState, useSelectedAccount } from '@/core/appState/appStateAtom';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { useReboot } from '@/core/lifecycle/reboot';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { deriveUtilityKey } from '@/core/secrets/utilityKey';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { useWalletName } from '@/i18n/useWalletName';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { VersionView } from '@/screens/home/components/VersionView';
import { useSetAppState } from '@/sync/accounts/saveAccounts';
import { useSetNetwork } from '@/sync/accounts/switchNetwork';
import { addExtension, useExtensions } from '@/sync/apps/extensions';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { useAppConfig } from '@/sync/config/appConfig';
import { useServerConfig } from '@/sync/config/serverConfig';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { useContact, useContacts } from '@/sync/parties/useContacts';
import { noteUnsent } from '@/sync/shared/useCloudValue';
import { Address } from '@/ton/address';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';

/**
 * The key 'page/note' is repeated in the button that writes to sharedStoragePersistence directly.
 * Both must stay the same string, or that write would land beside the atom's value instead of
 * under it. Zero is the value when nothing is stored.
 */
const noteAtom = persistedAtom(sharedStoragePersistence, 'page/note', 'number', 0);
/**
 * The property names double as row labels, since the page prints one row of sorted keys per entry
 * here.
 */
const stores = { storage, storagePersistence, sharedStoragePersistence };

function Stores() {
  const reboot = useReboot();
  const [note, setNote] = useAtom(noteAtom);
  // With skipToken the query has no fetch to run, so the data can come from nothing but the cache
  // entry under this key. The row says "nothing" until the button puts 10n ** 30n there. That
  // number is far beyond what a plain number holds exactly, and typeof is printed beside it so
  // that a value turned into a string or a number would be noticed.
  const { data: cached } = useQuery<bigint>({ queryKey: queries.tokenInfo('page'), queryFn: skipToken });

  return (
    <Section title="Stores">
      <Row name="Note" value={note} />
      <Row name="Cached" value={cached === undefined ? 'nothing' : `${typeof cached} ${cached}`} />
      <Button title="Add one" onPress={() => setNote((count) => count + 1)} />
      <Button title="Write 40 behind the atom" onPress={() => sharedStoragePersistence.set('page/note', 40)} />
      <Button
        title="Cache a big integer"
        onPress={() => queryClient.setQueryData(queries.tokenInfo('page'), 10n ** 30n)}
      />
      <Button title="Reboot" onPress={reboot} />
      {Object.entries(stores).map(([name, store]) => (
        <Row key={name} name={name} value={store.keys().sort().join(', ') || 'empty'} />
      ))}
    </Section>
  );
}

/**
 * Two phrases of 24 words, each one word repeated: 24 times "ability", then 24 times "zebra".
 * Being fixed, they lead to the same accounts on every run.
 */
const phrases = ['ability', 'zebra'].map((word) => Array<string>(24).fill(word));

/** Its phrase is not sealed: no screen behind this page opens it. */
async function openAccount(words: string[], version: WalletVersions, isTestnet: boolean): Promise<WalletAccount> {
  // Both results come from the same words and neither needs the other, so they are derived side by
  // side. If either fails, the whole call rejects and no account is returned.
  const [{ publicKey }, utilityKey] = await Promise.all([
    mnemonicToKeyPair(words, pbkdf2Sha512),
    deriveUtilityKey(words),
  ]);
  // The version and the network flag go into the contract along with the public key, so the same
  // phrase opened under another wallet version is another account with another address.
  const { address } = contractFromPublicKey(publicKey, version, isTestnet);
  return { address, addressString: address.toString(), publicKey, secretKeyEnc: new Uint8Array(), utilityKey, version };
}

/**
 * Shows the current account and changes it by writing whole app states. Selecting spreads the
 * present state and replaces just the index, so the account list is kept; the buttons are numbered
 * from 1 while the stored index starts at 0.
 */
function Wallets() {
  const { isTestnet } = useNetwork();
  const setNetwork = useSetNetwork();
  const state = useAppState();
  const setAppState = useSetAppState();
  const { tonAddress, tonAddressString, solanaAddress } = useCurrentAddress();
  const { walletName, shortWalletName } = useWalletName();
  // Settings are looked up by the current address, so the name field follows the selection. The
  // setter is given the old settings with the new name spread over them, which keeps the other
  // settings.
  const [settings, setSettings] = useWalletSettings(tonAddress);

  // Replaces the account list instead of appending to it, so a second press gives the same two
  // accounts again and moves the selection back to the first.
  const addWallets = async () => {
    const versions = [WalletVersions.v4R2, WalletVersions.v5R1];
    // Phrases and versions are paired by index: "ability" opens as v4R2 and "zebra" as v5R1. A
    // third phrase needs a third version, because the assertion would otherwise hide an undefined
    // one. Promise.all keeps this order however long each derivation takes.
    const addresses = await Promise.all(phrases.map((words, index) => openAccount(words, versions[index]!, isTestnet)));
    // The flag is the one the addresses were just derived with, so the list is filed under the
    // network it belongs to.
    setAppState({ addresses, selected: 0 }, isTestnet);
  };

  return (
    <Section title="Wallets">
      <Row name="Network" value={isTestnet ? 'Testnet' : 'Mainnet'} />
      <Row name="Name" value={`${walletName} (${shortWalletName})`} />
      <Row name="Address" value={tonAddressString ?? 'none'} />
      <Row name="Solana" value={solanaAddress ?? 'none'} />
      <Button title="Add two wallets" onPress={addWallets} />
      {state.addresses.map((account, index) => (
        <Button
          key={account.address.toRawString()}
          title={`Select ${index + 1}`}
          onPress={() => setAppState({ ...state, selected: index }, isTestnet)}
        />
      ))}
      <Field label="Wallet name" value={settings.name ?? ''} onChange={(name) => setSettings({ ...settings, name })} />
      <Button title="Switch network" onPress={() => setNetwork(isTestnet ? 'mainnet' : 'testnet')} />
    </Section>
  );
}

/**
 * The typed address stays in local state until Install is pressed. Without a selected account the
 * press does nothing, since the call is guarded by the account.
 */
function WebApps() {
  const [url, setUrl] = useState('');
  const [{ installed }] = useExtensions();
  const account = useSelectedAccount();
  const network = useNetwork();
  // The map makes a fresh array, so sorting it in place below leaves the hook's own data alone.
  const urls = Object.values(installed).map((app) => app.url);
  return (
    <Section title="Web apps">
      <Row name="Installed" value={urls.sort().join(', ') || 'none'} />
      <Field label="Web app" value={url} onChange={setUrl} />
      <Button title="Install" onPress={() => account && addExtension(account, network, url)} />
    </Section>
  );
}

/**
 * The raw form of an address in workchain 0 whose 32 hash bytes are all 9. The same string is used
 * to read the contact and to save it, so both reach the same entry.
 */
const friend = new Address(0, new Uint8Array(32).fill(9)).toRawString();

/**
 * The field edits a draft, while the Friend row shows the stored contact, so the two differ until
 * Save friend is pressed. Saving is asynchronous, and a rejection goes to noteUnsent instead of
 * being left unhandled.
 */
function Contacts() {
  const [name, setName] = useState('');
  const contacts = useContacts();
  const contact = useContact(friend);
  const { setContact } = useAddressBookContext();
  return (
    <Section title="Contacts">
      <Row name="Contacts" value={Object.keys(contacts).length} />
      <Row name="Friend" value={contact?.name ?? 'none'} />
      <Field label="Friend's name" value={name} onChange={setName} />
      <Button title="Save friend" onPress={() => setContact(friend, { name }).catch(noteUnsent)} />
    </Section>
  );
}

function Configuration() {
  const { features } = useAppConfig();
  const { data } = useServerConfig();
  // Keeps the names of the flags that are on: { a: true, b: false } becomes ['a']. Absent features
  // count as an empty object and give an empty row. For the spam list below, "unknown" means that
  // no data has arrived, while an empty list still prints 0.
  const flags = Object.entries(features ?? {}).flatMap(([name, isOn]) => (isOn ? [name] : []));
  return (
    <Section title="Configuration">
      <Row name="Features" value={flags.sort().join(', ')} />
      <Row name="Spam addresses" value={data?.wallets.spam.length ?? 'unknown'} />
    </Section>
  );
}

/**
 * The title serves as both the visible heading and the accessible name of the group, so a control
 * can be looked up within its section.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View role="group" aria-label={title} style={{ gap: 6, marginBottom: 16 }}>
      <Text role="heading" style={{ color: useTheme().textSecondary }}>
        {title}
      </Text>
      {children}
    </View>
  );
}

/**
 * Name and value sit in one Text, so the row reads as a single string such as "Note: 40".
 */
function Row({ name, value }: { name: string; value: string | number }) {
  return (
    <Text style={{ color: useTheme().textPrimary }}>
      {name}: {value}
    </Text>
  );
}

/**
 * A controlled input: what it shows is the value passed in, so a caller that ignores onChange
 * would undo the typing. The label is not drawn; it is the accessible name alone.
 */
function Field({ label, value, onChange }: { label: string; value: string; onChange: (text: string) => void }) {
  const color = useTheme().textPrimary;
  return (
    <TextInput
      aria-label={label}
      value={value}
      onChangeText={onChange}
      style={{ borderWidth: 1, borderColor: 'gray', padding: 8, color }}
    />
  );
}

function Button({ title, onPress }: { title: string; onPress: () => void }) {
  return (
    <Press role="button" onPress={onPress} style={{ paddingVertical: 14 }}>
      <Text style={{ color: useTheme().accent }}>{title}</Text>
    </Press>
  );
}

/**
 * The version line stands outside the scroll view, so it stays in place while the sections scroll.
 */
function Page() {
  return (
    <View style={{ flex: 1, backgroundColor: useTheme().backgroundPrimary }}>
      <ScrollView contentContainerStyle={{ padding: 16, paddingBottom: 80 }}>
        <Wallets />
        <WebApps />
        <Contacts />
        <Stores />
        <Configuration />
      </ScrollView>
      <VersionView />
    </View>
  );
}

// The page is a child of App, so its hooks run beneath whatever providers App sets up.
registerRootComponent(() => (
  <App>
    <Page />
  </App>
));
