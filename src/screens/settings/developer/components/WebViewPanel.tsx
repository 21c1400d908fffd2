/*
 * Draws the developer's settings sheet over a page in a web view, and the round button whose arrow
 * shows whether the sheet is open. The sheet owns nothing but the draft of the URL: a press on a
 * chip or a switch hands a whole new `DevPageSettings` to `onChange` at once, while the URL waits
 * for Save. The tools in the top row act on the page through its ref, so they change no settings.
 * In the mode 'quillon-x' a further row deals with the domain key of the page's host, and may ask
 * for the wallet's keys.
 */
import { type RefObject, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut, useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { WalletAccount } from '@/core/appState/appState';
import { domainOf } from '@/core/links/domains';
import { errorText } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { PageViewHandle } from '@/platform/pageView/types';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { ATextInput } from '@/ui/components/ATextInput';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { ItemButton } from '@/ui/components/ItemButton';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { Press } from '@/ui/components/Press';
import { PressableChip } from '@/ui/components/PressableChip';
import { RoundButton } from '@/ui/components/RoundButton';
import { useGoBack } from '@/ui/components/useGoBack';
import { share } from '@/ui/feedback/share';
import { useToaster } from '@/ui/feedback/Toasts';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { createDomainKeyIfNeeded, useDomainKey } from '../../../webview/data/domainKeys';
import { usePageBackKey } from '../../../webview/data/usePageBackKey';
import { Group } from './Group';

/**
 * The chips stand in this order, and each value serves both as the mode and as the chip's text.
 * `as const` keeps the literals, so `DevPageSettings.mode` accepts exactly these strings.
 */
const modes = ['quillon-x', 'ton-connect', 'none', 'quillon-bridge'] as const;

/**
 * Pairs of a switch's name and its title, in the order drawn. The names become required keys of
 * `switches`, so a new pair makes the compiler ask for its value wherever the settings are built.
 */
const switchTitles = [
  ['useMainButton', 'Main button API'],
  ['useStatusBar', 'Status bar API'],
  ['useToaster', 'Toaster API'],
  ['useQueryAPI', 'Query API'],
] as const;

export interface DevPageSettings {
  /**
   * The address as last saved. The sheet edits a copy.
   */
  url: string;
  mode: (typeof modes)[number];
  switches: Record<(typeof switchTitles)[number][0], boolean>;
}

interface WebViewPanelProps {
  /**
   * While `current` is null the tools do nothing.
   */
  page: RefObject<PageViewHandle | null>;
  /** The page's address with its parameters. */
  uri: string;
  account: WalletAccount;
  chosen: DevPageSettings;
  /**
   * Takes the full settings, not a difference: each caller spreads `chosen` and replaces one
   * member.
   */
  onChange: (chosen: DevPageSettings) => void;
  onHide: () => void;
}

/** Lies inside its screen: as a dialog it would cover the passcode that a domain key asks for. */
export function WebViewPanel({ page, uri, account, chosen, onChange, onHide }: WebViewPanelProps) {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const goBack = useGoBack();
  // Read from `chosen` on the first render only. Typing stays in this state, so a half-typed
  // address never reaches `onChange`, and a later change of `chosen.url` does not overwrite the
  // field while the sheet is mounted.
  const [url, setUrl] = useState(chosen.url);
  // Back closes the sheet. By the convention of React Native's back handlers, true says that the
  // press has been used up.
  usePageBackKey(() => {
    onHide();
    return true;
  });

  // Spreads the `chosen` of the latest render, so a mode or switch changed while the address was
  // being typed is kept.
  const save = () => {
    onHide();
    onChange({ ...chosen, url });
  };
  const raised = { backgroundColor: theme.surfaceOnElevation };
  // Shares the page's own address, not the draft in the field. A rejected share is dropped without
  // a message.
  const shareAddress = () => share({ title: t('receive.share.title'), link: uri }).catch(() => {});

  return (
    <Animated.View entering={FadeIn} exiting={FadeOut} style={StyleSheet.absoluteFill}>
      <Press
        role="button"
        label={t('common.close')}
        onPress={onHide}
        pressedStyle={null}
        style={[StyleSheet.absoluteFill, { backgroundColor: theme.overlay }]}
      />
      <KeyboardAvoidingView behavior="padding" style={[styles.layer, { marginTop: top + 56 }]}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          style={[styles.card, { backgroundColor: theme.elevation }]}
          contentContainerStyle={[styles.content, { paddingBottom: bottom + 16 }]}
        >
          <View style={styles.row}>
            <Tool icon="back" label={t('browser.back')} onPress={() => page.current?.goBack()} />
            <Tool icon="forward" label={t('browser.forward')} onPress={() => page.current?.goForward()} />
            <Tool icon="close" label="Stop" onPress={() => page.current?.stopLoading()} />
            <Tool icon="reload" label={t('browser.refresh')} onPress={() => page.current?.reload()} />
            <View style={styles.gap} />
            <Tool icon="share" label={t('browser.share')} onPress={shareAddress} />
            {/* The back key belongs to the page. */}
            <Tool icon="logout" label="Leave" onPress={goBack} />
          </View>
          <View role="tablist" style={styles.row}>
            {modes.map((mode) => (
              <PressableChip
                key={mode}
                text={mode}
                selected={mode === chosen.mode}
                onPress={() => onChange({ ...chosen, mode })}
                style={{ backgroundColor: mode === chosen.mode ? theme.accent : theme.surfaceOnElevation }}
                textStyle={mode === chosen.mode && { color: theme.textUnchangeable }}
              />
            ))}
          </View>
          <Group style={[styles.field, raised]}>
            <ATextInput
              label="URL"
              value={url}
              onValueChange={setUrl}
              keyboardType="url"
              autoCapitalize="none"
              autoCorrect={false}
            />
          </Group>
          <Group style={raised}>
            {chosen.mode === 'quillon-x' ? <DomainKeyRow host={domainOf(uri)} account={account} /> : null}
            {switchTitles.map(([name, title]) => (
              <ItemSwitch
                key={name}
                title={title}
                value={chosen.switches[name]}
                onChange={(isOn) => onChange({ ...chosen, switches: { ...chosen.switches, [name]: isOn } })}
                style={styles.switch}
              />
            ))}
          </Group>
          <RoundButton title={t('common.save')} onPress={save} />
        </ScrollView>
      </KeyboardAvoidingView>
    </Animated.View>
  );
}

/**
 * `useTheme` stands inside the markup, but runs on each render without a condition, as hooks must.
 */
function Tool({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  return (
    <HeaderButton label={label} onPress={onPress}>
      <Icon name={icon} size={20} color={useTheme().iconNav} />
    </HeaderButton>
  );
}

/**
 * A component of its own, so that its hooks run only while the mode is 'quillon-x'.
 */
function DomainKeyRow({ host, account }: { host: string; account: WalletAccount }) {
  const { bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const auth = useKeysAuth();
  const toaster = useToaster();
  // Looked up by host and address together: another host or another wallet is another question.
  // Anything but undefined counts as a key, and takes the button for creating one away.
  const hasKey = useDomainKey(host, account.address) !== undefined;
  // Keeps the passcode's content above the bottom inset: an inset of 34 gives a padding of 90.
  const look = { backgroundColor: 'elevation', containerStyle: { paddingBottom: bottom + 56 } } as const;
  // Handed over as a function and not called first, so the passcode appears only if the creation
  // asks for the keys.
  const openKeys = () => auth.authenticate({ selectedAccount: account, cancelable: true, ...look });
  // A failure ends here as a toast, so the row's `action` does not reject.
  const create = () =>
    createDomainKeyIfNeeded({ host, account, isTestnet, openKeys }).catch((error) =>
      toaster.show({ type: 'error', message: errorText(error) }),
    );
  return hasKey ? (
    <ItemButton title="Domain key" hint="Exists" />
  ) : (
    <ItemButton title="Create Domain key" hint="Not domain key" action={create} />
  );
}

export function PanelButton({ isOpen, onPress }: { isOpen: boolean; onPress: () => void }) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  // Open is 0 degrees, the arrow as drawn; closed is half a turn back. The change of `isOpen` is
  // animated by `withTiming`, not jumped to.
  const turn = useAnimatedStyle(() => ({ transform: [{ rotate: withTiming(isOpen ? '0deg' : '-180deg') }] }));
  return (
    <Press
      role="button"
      label="Settings"
      onPress={onPress}
      style={[styles.floating, { bottom: bottom + 16, backgroundColor: theme.accent }]}
    >
      <Animated.View style={turn}>
        <Icon name="chevronDown" color={theme.iconUnchangeable} />
      </Animated.View>
    </Press>
  );
}

/**
 * `box-none` lets a press beside the card fall through the layer to the backdrop, which closes the
 * sheet. Without `flexGrow: 0` the scroll view would fill the layer; with it the card is as tall
 * as its content, and still scrolls when room is short.
 */
const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end', pointerEvents: 'box-none' },
  card: { flexGrow: 0, borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  content: { padding: 16, gap: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  gap: { flexGrow: 1 },
  field: { paddingHorizontal: 20, paddingVertical: 16 },
  switch: { minHeight: 56, paddingVertical: 12 },
  floating: {
    position: 'absolute',
    right: 16,
    width: 54,
    height: 54,
    borderRadius: 27,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
