/*
 * Edits the name, picture and colour of one wallet, starting from its stored settings or from
 * defaults where there are none. The edits live in the state of `WalletForm`: the avatar picker
 * returns its choice through a callback, and `save` writes all three together. While the name
 * field has the focus, `useTypingLayout` fades out the header and the cards around it and lifts
 * the field. The back key then ends the typing first.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import Animated, { useAnimatedStyle, useDerivedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import { isIos } from '@/platform/os';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColors } from '@/ui/avatars/avatarColors';
import { avatarHash } from '@/ui/avatars/avatarHash';
import { avatarImages } from '@/ui/avatars/avatarImages';
import { ATextInput, type ATextInputRef } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { OwnAddressCard } from './components/OwnAddressCard';
import { type OpenedWallet, useOpenedWallet } from './data/useOpenedWallet';

/** A wallet's name, picture and colour. Nothing is stored before "Save". */
export const WalletSettingsFragment = fragment(WalletSettingsScreen);

/**
 * The form is mounted only when there is a wallet, because it takes its first state from it. Until
 * then the screen is empty.
 */
function WalletSettingsScreen() {
  const wallet = useOpenedWallet();
  return wallet ? <WalletForm {...wallet} /> : <SettingsScreen />;
}

/**
 * The header's height is computed from this number and not measured, so it has to fit what
 * `SheetHeader` needs.
 */
const HEADER_HEIGHT = 58;

function WalletForm({ address, isLedger, defaultName }: OpenedWallet) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { goBack, navigate } = useTypedNavigation();
  const knownWallets = useKnownWallets(isTestnet);
  const id = address.toString({ testOnly: isTestnet });
  const [stored, store] = useWalletSettings(id);
  // Where nothing is stored, picture and colour are derived from the address. `??` matters here: 0
  // is a valid index, and `||` would replace it.
  const first = {
    avatar: stored.avatar ?? avatarHash(id, avatarImages.length),
    color: stored.color ?? avatarHash(id, avatarColors.length),
  };
  // Here `||` is meant to catch the empty name as well, which gives way to the default.
  const [name, setName] = useState(stored.name || defaultName);
  const [{ avatar, color }, setLook] = useState(first);
  // The look is compared with `first` and not with `stored`, so a derived picture or colour
  // doesn't count as a change.
  const isChanged = name !== stored.name || avatar !== first.avatar || color !== first.color;

  const field = useRef<ATextInputRef>(null);
  // A ref and not a state: `goBack` follows in the same run of `save`, and `endTyping` has to see
  // the new value without waiting for a render.
  const isSaved = useRef(false);
  const [isTyping, setTyping] = useState(false);
  const { headerStyle, fadeStyle, riseStyle, setAvatarHeight } = useTypingLayout(isTyping);
  // The way back after "Save" passes here too.
  const endTyping = () => (isSaved.current ? goBack() : field.current?.blur());
  // Blurring the field calls `onBlur`, which clears `isTyping`. That brings the layout back and
  // takes this handler away, so the next press of the key isn't caught here.
  useBackKey(isTyping ? endTyping : undefined);

  const pick = () =>
    navigate('AvatarPicker', {
      hash: avatar,
      initColor: color,
      isLedger,
      // For a Ledger wallet only the colour is taken over, whatever picture comes back.
      callback: (picture, colour) => setLook({ avatar: isLedger ? avatar : picture, color: colour }),
    });
  const save = () => {
    // Take a wallet without a stored name whose default is 'Wallet 1'. 'Wallet 1 ' is trimmed to
    // the default and stored as null, while 'Savings' is stored as typed. Once a name is stored,
    // the typed one is kept even if it equals the default. It can't be empty here: the field drops
    // leading spaces, so a name of spaces alone is '' and disables the button.
    const typed = name.trim();
    // The name that the wallet has by itself follows the language, and isn't the user's own.
    store({ name: stored.name || typed !== defaultName ? typed : null, avatar: isLedger ? null : avatar, color });
    isSaved.current = true;
    goBack();
  };
  // The title is the stored name, so it doesn't change with each letter typed.
  const header = (
    <Animated.View style={[styles.header, headerStyle]}>
      <SheetHeader title={stored.name || defaultName} onClosePressed={goBack} />
    </Animated.View>
  );
  return (
    <SettingsScreen header={header}>
      <Content>
        <Animated.View style={fadeStyle} onLayout={({ nativeEvent }) => setAvatarHeight(nativeEvent.layout.height)}>
          <Press role="button" disabled={isTyping} onPress={pick} style={styles.avatar}>
            <Avatar
              id={id}
              size={100}
              hash={avatar}
              backgroundColor={avatarColors[color]}
              borderWidth={0}
              knownWallets={knownWallets}
              isLedger={isLedger}
              theme={theme}
            />
            <Text style={[Typography.medium17_24, { color: theme.accent }]}>{t('wallets.settings.changeAvatar')}</Text>
          </Press>
        </Animated.View>
        <Animated.View style={riseStyle}>
          <Card holdsRows>
            <ATextInput
              ref={field}
              label={t('common.walletName')}
              value={name}
              onValueChange={(typed) => setName(typed.trimStart())}
              onFocus={() => setTyping(true)}
              onBlur={() => setTyping(false)}
              blurOnSubmit
              style={fieldInCard}
            />
          </Card>
        </Animated.View>
        <Animated.View style={fadeStyle}>
          <OwnAddressCard address={address} isLedger={isLedger} disabled={isTyping} />
        </Animated.View>
      </Content>
      <Buttons>
        <RoundButton title={t('contacts.save')} disabled={!isChanged || name === ''} onPress={save} />
      </Buttons>
    </SettingsScreen>
  );
}

/** While the name is typed it is alone, at the top. */
function useTypingLayout(isTyping: boolean) {
  // 0 until the first layout has been measured, and so long the field isn't lifted at all.
  const [avatarHeight, setAvatarHeight] = useState(0);
  const { top } = useSafeAreaInsets();
  // The part of the header's height that stays when the rest collapses. Outside iOS it keeps the
  // lifted field below the top inset.
  const band = isIos ? 0 : top;
  // Runs from 1 at rest to 0 while typing, and all three styles follow it, so they move together.
  // Halfway, at 0.5, with a band of 24 and an avatar block of 160, the header is 24 + 29 = 53
  // high, the faded parts are half visible and the field is lifted by 80.
  const rest = useDerivedValue(() => withTiming(isTyping ? 0 : 1), [isTyping]);
  return {
    headerStyle: useAnimatedStyle(() => ({ height: band + HEADER_HEIGHT * rest.get(), opacity: rest.get() })),
    fadeStyle: useAnimatedStyle(() => ({ opacity: rest.get() })),
    riseStyle: useAnimatedStyle(() => ({ transform: [{ translateY: (rest.get() - 1) * avatarHeight }] })),
    setAvatarHeight,
  };
}

/**
 * `overflow` has to be hidden, or the header's content would stick out over the form while its
 * height shrinks.
 */
const styles = StyleSheet.create({
  header: { overflow: 'hidden' },
  avatar: { alignSelf: 'center', alignItems: 'center', gap: 12, marginBottom: 4 },
});
