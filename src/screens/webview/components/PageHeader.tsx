/*
 * Builds the browser's header from what the route's parameters provide: a title given as domain
 * and name or as a ready component, and handlers for back and close. Where handlers are missing it
 * decides whether closing means leaving the screen.
 */
import { useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import type { DAppWebViewParams } from '@/navigation/params/webview';
import { isIos } from '@/platform/os';
import { CloseButton } from '@/ui/components/CloseButton';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useGoBack } from '@/ui/components/useGoBack';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DAppWebViewTitle } from './DAppWebViewTitle';

type PageHeaderProps = Partial<NonNullable<DAppWebViewParams['header']>> & {
  /** Absent where the menu has no entries. */
  onMenu?: () => void;
};

/** The header of the browser screen. */
export function PageHeader({ title, onBack, onClose, onMenu }: PageHeaderProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  // An iOS sheet starts below the status bar and needs no room for it. Elsewhere the header keeps
  // at least 32: an inset of 20 gives 32, one of 59 gives 59.
  const isSheet = useRoute().name === 'DAppWebViewModal' && isIos;
  const goBack = useGoBack();
  // A given close handler wins. With a back handler alone there is no default, since the header
  // already has a way out; with neither, closing goes back. Without a menu, this also decides
  // whether the close button is drawn.
  const close = onClose ?? (onBack ? undefined : goBack);
  return (
    <ScreenHeader
      titleComponent={title?.type === 'params' ? <DAppWebViewTitle {...title.params} /> : title?.component}
      onBackPressed={onBack}
      rightButton={
        <View style={styles.buttons}>
          {onMenu ? (
            <HeaderButton label={t('settings.title')} onPress={onMenu}>
              <Icon name="more" color={theme.iconNav} />
            </HeaderButton>
          ) : null}
          {onMenu || close ? <CloseButton onPress={close} /> : null}
        </View>
      }
      style={[styles.header, { paddingTop: isSheet ? 0 : Math.max(32, top) }]}
    />
  );
}

const styles = StyleSheet.create({
  header: { paddingHorizontal: 16 },
  buttons: { flexDirection: 'row', gap: 8 },
});
