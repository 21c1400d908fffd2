import { skipToken, useQuery } from '@tanstack/react-query';
import { registerRootComponent } from 'expo';
import { useAtom } from 'jotai';
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { App } from '@/app/App';
import { networkAtom } from '@/core/network';
import { persistedAtom } from '@/core/persistedAtom';
import { useReboot } from '@/core/reboot';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/storage';
import { queryClient } from '@/sync/queryClient';
import { useTheme } from '@/ui/theme/ThemeProvider';

const noteAtom = persistedAtom(sharedStoragePersistence, 'page/note', 'number', 0);
const stores = { storage, storagePersistence, sharedStoragePersistence };

function Stores() {
  const reboot = useReboot();
  const [network, setNetwork] = useAtom(networkAtom);
  const [note, setNote] = useAtom(noteAtom);
  const [mountedAt] = useState(() => performance.now());
  const { data: cached } = useQuery<bigint>({ queryKey: ['page'], queryFn: skipToken });

  return (
    <>
      <Row name="Network" value={network.isTestnet ? 'Testnet' : 'Mainnet'} />
      <Row name="Note" value={note} />
      <Row name="Cached" value={cached === undefined ? 'nothing' : `${typeof cached} ${cached}`} />
      <Row name="Mounted at" value={Math.round(mountedAt)} />
      <Button title="Switch network" onPress={() => setNetwork({ isTestnet: !network.isTestnet })} />
      <Button title="Add one" onPress={() => setNote((count) => count + 1)} />
      <Button title="Write 40 behind the atom" onPress={() => sharedStoragePersistence.set('page/note', 40)} />
      <Button title="Cache a big integer" onPress={() => queryClient.setQueryData(['page'], 10n ** 30n)} />
      <Button title="Reboot" onPress={reboot} />
      {Object.entries(stores).map(([name, store]) => (
        <Row key={name} name={name} value={store.keys().sort().join(', ') || 'empty'} />
      ))}
    </>
  );
}

function Row({ name, value }: { name: string; value: string | number }) {
  const theme = useTheme();
  return (
    <Text style={{ color: theme.textPrimary }}>
      {name}: {value}
    </Text>
  );
}

function Button({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Text role="button" onPress={onPress} style={{ color: theme.accent, paddingVertical: 8 }}>
      {title}
    </Text>
  );
}

function Page() {
  const theme = useTheme();
  return (
    <View style={{ flex: 1, backgroundColor: theme.backgroundPrimary }}>
      <ScrollView contentContainerStyle={{ padding: 16, gap: 8 }}>
        <Stores />
      </ScrollView>
    </View>
  );
}

registerRootComponent(() => (
  <App>
    <Page />
  </App>
));
