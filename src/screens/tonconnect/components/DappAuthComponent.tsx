/*
 * Draws the question of a connection from a state that the caller owns. The component itself keeps
 * just the chosen account and whether an approval is running. A press on the main button hands
 * that account to `onApprove`; what follows arrives as a new `state`, whose type selects the
 * buttons, the title, the pictures and whether the wallet can still be changed. Two connectors
 * share this layout, and the helpers tell their states apart by shape.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { WalletAccount } from '@/core/appState/appState';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { endOfDomain } from '@/core/links/domains';
import { type TextKey, t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { CheckBox } from '@/ui/components/CheckBox';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useAction } from '@/ui/components/useAction';
import { ConnectionNote, LoadingNote } from '@/ui/feedback/WaitNote';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { ButtonPair } from './ButtonPair';
import { ConnectPictures } from './ConnectPictures';
import { WalletChoice } from './WalletChoice';

/** What the catalogue says of an app. */
interface CatalogueApp {
  /**
   * When it is missing, the title falls back to the address in the state itself.
   */
  url?: string;
  image?: { preview256: string; blurhash?: string } | null;
}

/**
 * `url` exists just in the states that have an app to show. `pictureOf` and `Title` test for it to
 * narrow the union, so giving it to the last member would break both.
 */
type DappAuthState =
  | { connector: 'ton-connect'; type: 'initing' | 'authorized'; url: string; app: { url: string; iconUrl: string } }
  | { connector: 'quillon-x'; type: 'initing'; url: string; app?: CatalogueApp | null }
  | {
      connector: 'ton-connect' | 'quillon-x';
      type: 'loading' | 'failed' | 'invalid-manifest' | 'expired' | 'completed';
      /**
       * A key, which `Title` translates. Without one, "failed", "expired" and "completed" show no
       * title; "loading" and "invalid-manifest" have content of their own and ignore it.
       */
      reason?: TextKey;
    };

interface DappAuthProps {
  state: DappAuthState;
  /**
   * Receives the account chosen on this screen, which need not be the selected one.
   */
  onApprove: (account: WalletAccount) => Promise<unknown>;
  /** Without it the header has a back button. */
  onCancel?: () => void;
  /** The one button of an app that is connected. */
  onGoBack?: () => void;
  addExtension?: boolean;
  /** Brings the check box. */
  setAddExtension?: (isTicked: boolean) => void;
  /** No choice: the wallet that was selected at the opening. */
  single?: boolean;
}

/** Asks whether a web app may connect, and to which wallet. */
export function DappAuthComponent(props: DappAuthProps) {
  const { state, onApprove, onCancel, onGoBack, addExtension = false, setAddExtension, single = false } = props;
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  // The hook runs at each render, but its value is used at the first alone. Selecting another
  // wallet elsewhere therefore does not change the choice under the user's hand.
  const [chosen, setChosen] = useState(useSelectedAccount());
  const [isApproving, run] = useAction();
  const isOnLedger = useScreenAccount()?.isLedger === true;

  // Both kinds of waiting spin the main button, but each has its own note above it.
  const isBusy = state.type === 'loading' || isApproving;
  // While an approval runs, "Cancel" loses its handler and is disabled by that. The main button
  // works just in the "initing" state and with an account chosen, so an expired or failed request
  // leaves it disabled while "Cancel" still works.
  const buttons =
    state.type === 'authorized' ? (
      // It names nobody: a link chooses both the app's name and where this leads.
      <RoundButton title={t('common.back')} onPress={onGoBack} />
    ) : (
      <>
        {state.type === 'loading' ? <LoadingNote /> : null}
        {isApproving ? <ConnectionNote /> : null}
        <ButtonPair
          onCancel={isApproving ? undefined : onCancel}
          title={t('common.connect')}
          disabled={state.type !== 'initing' || isApproving || !chosen}
          overrideDisabledDisplay={isApproving}
          loading={isBusy}
          onPress={() => chosen && run(() => onApprove(chosen))}
        />
      </>
    );

  // The header gets either a close button or a back button, never both. The choice of a wallet is
  // ignored while an approval runs, so the list goes on showing the account that was handed over.
  return (
    <>
      <SheetHeader title={t('install.title')} onClosePressed={onCancel} onBackPressed={onCancel ? undefined : goBack} />
      <View style={styles.fill}>
        <ConfirmationFrame button={buttons}>
          <View style={styles.head}>
            <ConnectPictures {...pictureOf(state)} />
            <Title state={state} />
          </View>
          {setAddExtension && state.type === 'initing' ? (
            <CheckBox checked={addExtension} onToggle={setAddExtension} text={t('auth.apps.installExtension')} />
          ) : null}
          {isOnLedger && state.type !== 'authorized' ? (
            <Text style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>
              {t('hardwareWallet.errors.unconnectable')}
            </Text>
          ) : null}
          {chosen ? (
            <WalletChoice
              chosen={chosen}
              isFixed={single || state.type === 'authorized'}
              onChoose={(account) => !isApproving && setChosen(account)}
            />
          ) : null}
          <View style={styles.note}>
            <Icon name="shield" size={24} color={theme.iconPrimary} />
            <Text style={[Typography.regular15_20, styles.fill, { color: theme.textSecondary }]}>
              {t('auth.apps.connectionSecureDescription')}
            </Text>
          </View>
        </ConfirmationFrame>
        {state.type === 'initing' ? <RequestShield /> : null}
      </View>
    </>
  );
}

/**
 * A state without an app gives no source at all. For "quillon-x" the app, its image or both may be
 * missing, and each gap ends in an undefined source as well.
 */
function pictureOf(state: DappAuthState): { src?: string; blurhash?: string } {
  if (!('url' in state)) return {};
  if (state.connector === 'ton-connect') return { src: state.app.iconUrl };
  return { src: state.app?.image?.preview256, blurhash: state.app?.image?.blurhash };
}

/**
 * The order of the checks matters: "loading" and "invalid-manifest" also lack `url` and would end
 * in the branch for a reason if it came first. Past that branch, just states with an app remain.
 */
function Title({ state }: { state: DappAuthState }) {
  const theme = useTheme();
  const title = [Typography.semiBold24_30, styles.text, { color: theme.textPrimary }];

  // The widths serve as keys too, so they must differ from one another.
  if (state.type === 'loading') {
    return (
      <View style={styles.bars}>
        {[200, 260, 140].map((width) => (
          <AnimatedSkeleton key={width} width={width} height={22} />
        ))}
      </View>
    );
  }
  if (state.type === 'invalid-manifest') {
    return (
      <View role="alert" style={styles.lines}>
        <Text style={title}>{t('auth.apps.invalidManifest')}</Text>
        <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
          {t('auth.apps.invalidManifestDescription')}
        </Text>
      </View>
    );
  }
  // What gets here is "failed", "expired" or "completed".
  if (!('url' in state)) {
    return state.reason ? (
      <Text role="alert" style={title}>
        {t(state.reason)}
      </Text>
    ) : null;
  }

  // The catalogue's address comes before the state's own. If no domain can be read from it, the
  // whole address is used, which is why the fallback is `||` and not `??`.
  const url = state.app?.url ?? state.url;
  const name = endOfDomain(domainOfApp(url) || url);
  if (state.type === 'authorized') return <Text style={title}>{t('auth.apps.authorized', { name })}</Text>;
  // The name stands in front in the accent colour, and the message is asked for without a wallet.
  // Where the wallet would have stood two spaces can meet: "Connect  now" becomes "Connect now",
  // and a gap at either end is trimmed.
  return (
    <Text style={title}>
      {name ? <Text style={{ color: theme.accent }}>{`${name} `}</Text> : null}
      {t('auth.message', { wallet: '' }).replace('  ', ' ').trim()}
    </Text>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  head: { gap: 24, paddingVertical: 8 },
  text: centredText,
  bars: { alignItems: 'center', gap: 8, paddingVertical: 4 },
  lines: { gap: 8 },
  note: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20 },
});
