/*
 * Gathers what is known locally about an address (wallet settings, contact, known wallet, forced
 * avatar, own wallet) and feeds it to one avatar. The lookups go by a TON address in its friendly
 * form. A target that doesn't parse as one is passed on as plain text instead.
 */
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { useContact } from '@/sync/parties/useContacts';
import { type Address, parseAddress } from '@/ton/address';
import { AddressInputAvatar } from '@/ui/addresses/AddressInputAvatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useOtherWallets } from '../../data/useRecipients';

interface RecipientAvatarProps {
  /** An address of either chain. Empty while there is none. */
  target: string;
  sender: Address;
  size: number;
  /** Draws no mark for contacts and own wallets. */
  isPlain?: boolean;
}

export function RecipientAvatar({ target, sender, size, isPlain }: RecipientAvatarProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const address = parseAddress(target);
  // Brings different spellings of one account to a single key for the lookups below. It is
  // undefined for an empty or Solana target, and then `target` itself picks the colour.
  const friendly = address?.toString({ testOnly: isTestnet });
  const [{ avatar, color }] = useWalletSettings(friendly);
  const knownWallets = useKnownWallets(isTestnet);
  const contact = useContact(friendly);
  const forced = useForcedAvatarType({ address: friendly });
  // Compared by account, not by text. `isPlain` hides the mark, but `isLedger` is still taken from
  // here.
  const own = useOtherWallets(sender).find((wallet) => address?.equals(wallet.address));
  return (
    <AddressInputAvatar
      size={size}
      theme={theme}
      friendly={friendly ?? target}
      isOwn={!isPlain && !!own}
      markContact={!isPlain && !!contact}
      hash={avatar}
      isLedger={own?.isLedger}
      avatarColor={avatarColor(friendly ?? target, color)}
      knownWallets={knownWallets}
      forceAvatar={forced ?? undefined}
      disableFade
    />
  );
}
