/*
 * Turns a recovery phrase, typed or newly drawn, into the addresses that its key has under several
 * wallet versions. Both ways of entry go through `type`, which derives the addresses
 * asynchronously and stores them together with the text they belong to. The result is drawn only
 * while that text is still in the field.
 */
import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { ScrollView, Text, TextInput, useColorScheme } from 'react-native';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { mnemonicToKeyPair, newMnemonic, validateMnemonic } from '@/ton/keys/mnemonic';
import { WalletContractV3R1, WalletContractV3R2 } from '@/ton/wallets/classic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';

async function addressesOf(phrase: string): Promise<[name: string, address: string][]> {
  // Capitals, line breaks and repeated spaces don't matter: " Abandon\n ABLE " becomes two
  // lower-case words.
  const words = phrase.trim().toLowerCase().split(/\s+/);
  // Checked before any key is derived. The error's message is what the page shows in place of
  // addresses.
  if (!(await validateMnemonic(words, pbkdf2Sha512))) throw new Error('Not a recovery phrase');
  const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  // For V5R1 the network goes into the contract itself, whereas `testOnly` below concerns how the
  // address is written.
  const v5 = (isTestnet: boolean) => contractFromPublicKey(publicKey, WalletVersions.v5R1, isTestnet).address;
  return [
    ['V3R1', WalletContractV3R1.create({ workchain: 0, publicKey }).address.toString()],
    ['V3R2', WalletContractV3R2.create({ workchain: 0, publicKey }).address.toString()],
    ['V4R2', contractFromPublicKey(publicKey).address.toString()],
    ['V5R1', v5(false).toString()],
    ['V5R1 on testnet', v5(true).toString({ testOnly: true })],
  ];
}

function Page() {
  const isDark = useColorScheme() === 'dark';
  const [phrase, setPhrase] = useState('');
  const [shown, setShown] = useState<{ of: string; addresses: [string, string][]; problem?: string }>();
  const color = isDark ? '#fff' : '#000';

  // The field is updated before the slow derivation, so typing isn't held up. Success and failure
  // are brought into one shape, so a bad phrase ends up in `problem` and not in an unhandled
  // rejection.
  const type = async (text: string) => {
    setPhrase(text);
    const result = await addressesOf(text).then(
      (addresses) => ({ of: text, addresses }),
      (error: Error) => ({ of: text, addresses: [], problem: error.message }),
    );
    setShown(result);
  };

  return (
    <ScrollView
      style={{ flex: 1, backgroundColor: isDark ? '#111' : '#fff' }}
      contentContainerStyle={{ padding: 16, gap: 12 }}
    >
      <TextInput
        multiline
        numberOfLines={5}
        aria-label="Recovery phrase"
        value={phrase}
        onChangeText={type}
        style={{ color, fontSize: 16, padding: 12, borderWidth: 1, borderColor: '#888', borderRadius: 12 }}
      />
      <Text
        role="button"
        style={{ color: '#0077ee' }}
        onPress={() => newMnemonic(pbkdf2Sha512).then((words) => type(words.join(' ')))}
      >
        Draw a new phrase
      </Text>
      {/* An answer to an earlier text says nothing about this one. */}
      {shown?.of === phrase && shown.problem && <Text style={{ color }}>{shown.problem}</Text>}
      {shown?.of === phrase &&
        shown.addresses.map(([name, address]) => (
          <Text key={name} style={{ color }}>
            {name}: {address}
          </Text>
        ))}
    </ScrollView>
  );
}

registerRootComponent(Page);
