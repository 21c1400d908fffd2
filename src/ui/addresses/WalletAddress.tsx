/*
 * Turns an address object into the text to show and builds the menu entries that suit it, then
 * leaves drawing and copying to AddressView. The network decides the form of the address and the
 * host of the shared link, while the user's preference may decide whether it is bounceable.
 * Marking as spam and opening a contact come from the screen's context and are offered only where
 * the screen supplies them.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { ownHost } from '@/core/links/linkForms';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import type { Address } from '@/ton/address';
import type { MenuEntry } from '../feedback/ContextMenu';
import { confirmAlert } from '../feedback/confirmAlert';
import { share } from '../feedback/share';
import type { IconName } from '../icons/paths';
import { useScreenActions } from '../screenActions';
import type { Theme } from '../theme/palettes';
import { AddressView, type AddressViewProps } from './AddressView';

interface WalletAddressProps extends AddressViewProps {
  address: Address;
  theme: Theme;
  /** The user's own preference when absent. */
  bounceable?: boolean;
  /** Offers copying and sharing alone. */
  limitActions?: boolean;
  /** Already judged as spam. */
  spam?: boolean;
  /** Needs no contact, having a name already. */
  known?: boolean;
}

/** A TON address: by a long press the user can copy it, share it, mark it as spam, or open it as a contact. */
export const WalletAddress = memo(function WalletAddress(props: WalletAddressProps) {
  // What remains in `view`, the theme included, goes to AddressView untouched.
  const { address, bounceable, limitActions, spam, known, ...view } = props;
  const { isTestnet } = useNetwork();
  const [prefersBounceable] = useBounceableWalletFormat();
  const { markAsSpam, openContact } = useScreenActions();

  // `??` lets an explicit `false` stand; the preference counts only when the prop is absent.
  const shown = address.toString({ testOnly: isTestnet, bounceable: bounceable ?? prefersBounceable });
  // Built without the display preference, so the spam and contact actions get the same text for an
  // address however it is shown.
  const friendly = address.toString({ testOnly: isTestnet });

  // Shares `value` if it is given and not empty, else the shown form, just as copying does. A
  // rejected share is logged here, so it does not surface as an unhandled rejection.
  const shareLink = () => {
    const host = ownHost({ isTestnet });
    const link = `https://${host}/transfer/${view.value || shown}`;
    share({ title: t('receive.share.title'), link }).catch((error) => captureError(error, 'WalletAddress'));
  };
  // Nothing is marked until the user confirms; declining ends here without a trace.
  const askAndMark = async () => {
    if (await confirmAlert('spamFilter.blockConfirm')) markAsSpam?.(friendly);
  };
  // A condition that fails leaves `false` or undefined in the list, which is filtered out before
  // it is passed on. With `limitActions` sharing alone remains, and AddressView puts copying
  // before it.
  const entries: (MenuEntry | false | undefined)[] = [
    { title: t('common.share'), icon: iosIcon('share'), onPress: shareLink },
    !limitActions &&
      !spam &&
      markAsSpam && {
        title: t('spamFilter.blockConfirm'),
        icon: iosIcon('spam'),
        isDestructive: true,
        onPress: askAndMark,
      },
    !limitActions &&
      !known &&
      openContact && { title: t('contacts.contact'), icon: iosIcon('contact'), onPress: () => openContact(friendly) },
  ];
  return (
    <AddressView
      {...view}
      shown={shown}
      shortStyle={styles.short}
      longStyle={styles.long}
      entries={entries.filter((entry) => !!entry)}
    />
  );
});

/** Only iOS draws icons in its menus. */
const iosIcon = (name: IconName) => (isIos ? name : undefined);

const styles = StyleSheet.create({
  short: { fontSize: 16, fontWeight: '700' },
  long: { fontSize: 16, fontWeight: '400' },
});
