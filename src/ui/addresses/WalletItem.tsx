/*
 * Joins one wallet's saved settings with its address and draws them as a row. A tap either hands
 * the address to the caller or makes the wallet the selected one and then goes home. The choice is
 * saved before the screen changes, so a failure to save keeps the user where they are and shows an
 * error.
 */
import { memo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { getAppState } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { useSetAppState } from '@/sync/accounts/saveAccounts';
import type { KnownWallets } from '@/sync/parties/knownWallets';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { avatarColor } from '../avatars/avatarColors';
import { showStorageError } from '../feedback/showStorageError';
import { useScreenActions } from '../screenActions';
import { VersionTag } from './VersionTag';
import { WalletRow } from './WalletRow';

interface WalletItemProps {
  address: Address;
  /** In place of one that the user has chosen. */
  defaultName: string;
  selected?: boolean;
  /** In place of selecting the wallet and going home. */
  onSelect?: (address: Address) => void;
  style?: StyleProp<ViewStyle>;
  /** Draws no tick. */
  hideSelect?: boolean;
  bounceableFormat?: boolean;
  /**
   * Decides whether the version tag is drawn; the item does not work this out from the address.
   */
  isW5?: boolean;
  isTestnet: boolean;
  knownWallets?: KnownWallets;
}

/** One of the user's wallets, wherever the user picks one. */
export const WalletItem = memo(function WalletItem(props: WalletItemProps) {
  const { address, defaultName, selected = false, onSelect, style, hideSelect } = props;
  const { bounceableFormat = false, isW5, isTestnet, knownWallets } = props;
  const [settings] = useWalletSettings(address);
  const setAppState = useSetAppState();
  const { openHome } = useScreenActions();

  // Serves as the avatar's id and as input to its colour. It leaves `bounceableFormat` out, so
  // both stay the same whichever form the row shows.
  const friendly = address.toString({ testOnly: isTestnet });

  const select = () => {
    // A caller's callback replaces everything below: no state is written and `openHome` is not
    // called.
    if (onSelect) return onSelect(address);
    // A wallet that is selected already skips the write and goes straight home.
    if (!selected) {
      // The accounts are read at the moment of the tap, so the position belongs to the list as it
      // is then. For accounts A and B, tapping B gives position 1.
      const { addresses } = getAppState();
      const position = addresses.findIndex((account) => account.address.equals(address));
      // The wallet may have gone from the list while its row was still drawn. The tap then does
      // nothing, rather than saving a position of -1.
      if (position < 0) return;
      try {
        setAppState({ addresses, selected: position }, isTestnet);
      } catch (error) {
        // Returning from here skips `openHome`, so the user does not leave as if the wallet had
        // been switched.
        captureError(error, 'WalletItem:select');
        return showStorageError();
      }
    }
    openHome?.();
  };

  return (
    <WalletRow
      name={settings.name || defaultName}
      tag={isW5 ? <VersionTag version={WalletVersions.v5R1} /> : null}
      address={address.toString({ testOnly: isTestnet, bounceable: bounceableFormat })}
      avatar={{
        id: friendly,
        hash: settings.avatar,
        backgroundColor: avatarColor(friendly, settings.color),
        knownWallets,
      }}
      selected={selected}
      hideSelect={hideSelect}
      onPress={select}
      style={style}
    />
  );
});
