/*
 * Shows the ways an address can appear: with a menu, copied by a tap, as a Solana address, inside
 * a sentence, beside an input and as a selectable wallet row. The samples draw on two fixed TON
 * addresses and one Solana string. Two groups keep state of their own, one for a typed address and
 * one for the picked wallet, so using one does not disturb the other.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import type { KnownWallets } from '@/sync/parties/knownWallets';
import { Address } from '@/ton/address';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { AddressInputAvatar } from '@/ui/addresses/AddressInputAvatar';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { WalletAddress } from '@/ui/addresses/WalletAddress';
import { WalletItem } from '@/ui/addresses/WalletItem';
import { RoundButton } from '@/ui/components/RoundButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

/**
 * Hashes made of one repeated byte give the same printed address on each run, and two different
 * bytes keep the two addresses apart.
 */
const address = new Address(0, new Uint8Array(32).fill(0x5a));
const other = new Address(0, new Uint8Array(32).fill(0x17));
const solana = '4Nd1mBQtrMJVYVfKf2PJy9NZUZdTAsp7D4xWLs4gDB4T';
/**
 * Keyed by the friendly text of the address. The avatar further down is given the same toString()
 * result, so the two match; a raw address as the key would not.
 */
const known: KnownWallets = new Map([[other.toString(), { name: 'Sample exchange', ic: samplePicture }]]);

export function Addresses() {
  const theme = useTheme();
  // Styles the outer Text of the sentence sample, where one component is given an Address object
  // and then a plain Solana string, so both kinds of input run through it.
  const text = [Typography.regular17_24, { color: theme.textPrimary }];
  return (
    <>
      <Sample name="With a menu">
        <WalletAddress address={address} theme={theme} />
        <WalletAddress address={other} theme={theme} ellipsize limitActions />
      </Sample>
      <Sample name="Copied by a tap" row>
        <WalletAddress
          address={address}
          theme={theme}
          bounceable={false}
          ellipsize={{ start: 6, end: 6 }}
          addressNameType="pool"
          disableContextMenu
          copyOnPress
          withCopyIcon
        />
        <SolanaWalletAddress address={solana} ellipsize disableContextMenu copyOnPress />
      </Sample>
      <Sample name="Solana, whole">
        <SolanaWalletAddress address={solana} />
      </Sample>
      <Sample name="Inside a text">
        <Text style={text}>
          From <AddressComponent address={address} /> to <AddressComponent address={solana} start={6} />
        </Text>
      </Sample>
      <Typing />
      <Wallets />
    </>
  );
}

/** What stands beside an address field. */
function Typing() {
  const theme = useTheme();
  // An empty string means that nothing is typed. The button switches between it and a full
  // address, and its title is chosen by the same test. The first avatar follows this state, while
  // the other two have fixed input: a known wallet, and a forced picture.
  const [friendly, setFriendly] = useState('');
  return (
    <Sample name="Beside a field" row>
      <AddressInputAvatar size={46} theme={theme} friendly={friendly} />
      <AddressInputAvatar size={46} theme={theme} friendly={other.toString()} knownWallets={known} disableFade />
      <AddressInputAvatar size={46} theme={theme} forceAvatar={{ type: 'dedust', proven: true }} isOwn />
      <RoundButton
        size="normal"
        title={friendly ? 'Clear' : 'Type'}
        onPress={() => setFriendly(friendly ? '' : address.toString())}
      />
    </Sample>
  );
}

function Wallets() {
  // Holds an Address object and is compared with equals, because two objects for the same address
  // would fail a === test. It starts as the first wallet, so that row is selected at once.
  const [picked, setPicked] = useState(address);
  // Props common to the three rows, spread first so that a row could override them. The second and
  // third rows share an address, but the third hides its selector and is passed no selected state.
  const row = { isTestnet: false, onSelect: setPicked, style: { marginBottom: 0 } };
  return (
    <Sample name="Wallets">
      <WalletItem {...row} defaultName="Wallet 1" address={address} selected={picked.equals(address)} isW5 />
      <WalletItem {...row} defaultName="Wallet 2" address={other} selected={picked.equals(other)} bounceableFormat />
      <WalletItem {...row} defaultName="Wallet 3" address={other} hideSelect />
    </Sample>
  );
}
