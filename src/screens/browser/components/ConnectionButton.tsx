/*
 * Draws the row of one web app and asks for confirmation before its access is taken away. The
 * caller supplies the name, the address and the actions, while the picture, description and rating
 * are looked up here by url. A swipe and the optional long press lead to the same alert, and its
 * destructive button runs `onRevoke` inside an error handler. The row doesn't remove itself: it
 * goes when the caller's list changes.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { useAppData } from '@/sync/apps/useAppData';
import { domainOfApp, useAppManifest } from '@/sync/tonconnect/appManifest';
import { DomainText } from '@/ui/components/DomainText';
import { SwipeRow } from '@/ui/components/SwipeRow';
import { useAnimatedPressedInOut } from '@/ui/components/useAnimatedPressedInOut';
import { WImage } from '@/ui/components/WImage';
import { showAlert } from '@/ui/feedback/showAlert';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useExtensionStats } from '../data/useExtensionStats';

interface ConnectionButtonProps {
  /**
   * May be empty. The row then has no name line, and the label of the swipe action does without
   * it.
   */
  name: string;
  url: string;
  /** Of an app that is connected over TON Connect. */
  manifestUrl?: string;
  /** Runs once the user has confirmed it. */
  onRevoke: () => void;
  /**
   * Without it the row doesn't shrink under a finger, as there is nothing to open.
   */
  onPress?: () => void;
  revokesOnLongPress?: boolean;
}

/** A web app that has access to the wallet. A swipe offers to take that away. */
export function ConnectionButton(props: ConnectionButtonProps) {
  const { name, url, manifestUrl = '', onRevoke, onPress, revokesOnLongPress } = props;
  const theme = useTheme();
  const data = useAppData(url);
  // Its icon serves only while there is no app data. App data without a picture doesn't fall back
  // to it.
  const manifest = useAppManifest(manifestUrl);
  // The rating is left out until there are stats. It is rounded to one decimal: 4.666 becomes 47 /
  // 10, shown as 4.7, with the number of reviews in brackets.
  const stats = useExtensionStats(url);
  // The style goes to the outer view, so the whole row shrinks. The remaining props are the press
  // handlers, which the inner `SwipeRow` gets.
  const { animatedStyle, ...shrinking } = useAnimatedPressedInOut();

  // An empty description counts as missing, so the one from the stats takes its place.
  const description = data?.description || stats?.metadata?.description;

  // Nothing is revoked before the second button is pressed, so both gestures can be made by
  // accident without harm.
  const askToRevoke = () =>
    showAlert(t('auth.revoke.title'), t('auth.revoke.message'), [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('auth.revoke.action'), style: 'destructive', onPress: () => revokeOrSayWhyNot(onRevoke) },
    ]);

  return (
    <Animated.View style={animatedStyle}>
      <SwipeRow
        role="button"
        onPress={onPress}
        onLongPress={revokesOnLongPress ? askToRevoke : undefined}
        {...(onPress ? shrinking : null)}
        pressedStyle={null}
        icon={<Icon name="trash" color={theme.iconUnchangeable} />}
        color={theme.accentRed}
        label={name ? t('auth.revoke.actionWithName', { name }) : t('auth.revoke.action')}
        onAction={askToRevoke}
        style={styles.box}
      >
        <View style={[styles.row, { backgroundColor: theme.surfaceOnBg }]}>
          <WImage
            src={data ? data.image?.preview256 : manifest?.iconUrl}
            blurhash={data?.image?.blurhash}
            width={56}
            height={56}
            borderRadius={12}
          />
          <View style={styles.texts}>
            {name ? (
              <Text numberOfLines={1} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
                {name}
              </Text>
            ) : null}
            {description ? (
              <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
                {description}
              </Text>
            ) : null}
            <View style={styles.line}>
              {/* All above are the app's own words. */}
              <DomainText domain={domainOfApp(url) || url} style={styles.shrinks} />
              {stats ? (
                <>
                  <Icon name="star" size={13} color={theme.warning} isFilled />
                  <Text
                    numberOfLines={1}
                    style={[Typography.regular13_18, styles.stays, { color: theme.textSecondary }]}
                  >{`${Math.round(stats.rating * 10) / 10} (${stats.reviewsCount})`}</Text>
                </>
              ) : null}
            </View>
          </View>
        </View>
      </SwipeRow>
    </Animated.View>
  );
}

/** A store may be full or sealed. The app then keeps its access, and the user has to know. */
function revokeOrSayWhyNot(revoke: () => void): void {
  // Catches only what is thrown before `revoke` returns; the failure of a promise it left running
  // wouldn't arrive here.
  try {
    revoke();
  } catch (error) {
    // The error ends here, logged and shown. Whatever the caller meant to do after the failing
    // step, such as reading its list again, hasn't happened.
    captureError(error, 'browser:revoke');
    showAlert(t('products.tonConnect.errors.unknown'));
  }
}

const styles = StyleSheet.create({
  box: { marginHorizontal: 16, marginBottom: 12, borderRadius: 20 },
  // As high with a rating as without.
  row: { height: 88, paddingHorizontal: 16, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  shrinks: { flexShrink: 1 },
  stays: { flexShrink: 0 },
});
