/*
 * Shows a floating pill when the loaded config holds a newer version for this platform. Its link
 * leads out of the app. An ordinary update also gets a close button, which records an id among the
 * hidden banners; a critical one gets a warning colour and icons instead.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInDown, FadeOutDown } from 'react-native-reanimated';
import { openOutside } from '@/core/links/openOutside';
import { useHiddenBanners, useMarkBannerHidden } from '@/core/preferences/hiddenBanners';
import { t } from '@/i18n/t';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { newVersionUrl, useAppVersionsConfig, versionsPlatform } from '@/sync/config/appVersions';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Offers a newer version above the tab bar. Closed, it comes back for the next version; a critical one stays. */
export function VersionView() {
  const theme = useTheme();
  const hidden = useHiddenBanners();
  const markHidden = useMarkBannerHidden();
  const { data: versions } = useAppVersionsConfig();
  // The part of the screen the tab bar covers; the pill stands 16 above it.
  const tabBar = useTabBarOverlap();

  const update = versions && newVersionUrl(versions);
  // Covers both a config that hasn't loaded and one without an update. Past this point versions is
  // defined, which the next line needs.
  if (!update) return null;
  // Closing the pill at a latest version of 2.4.0 stores an id ending in 2.4.0. Once the config
  // names 2.5.0 the id is a new one, and the pill shows again.
  const hideId = `update-${versionsPlatform}-${versions[versionsPlatform].latest}`;
  // The hidden list isn't asked for a critical update, so one that was closed earlier returns if
  // it becomes critical.
  if (!update.isCritical && hidden.includes(hideId)) return null;

  const color = theme.textUnchangeable;
  return (
    <Animated.View style={[styles.place, { bottom: 16 + tabBar }]} entering={FadeInDown} exiting={FadeOutDown}>
      <View style={[styles.pill, { backgroundColor: update.isCritical ? theme.warning : theme.accent }]}>
        <Press role="link" style={styles.main} onPress={() => openOutside(update.url)}>
          {update.isCritical && <Icon name="warning" color={color} size={20} />}
          <Text style={[Typography.medium15_20, { color }]}>{t('update.callToAction')}</Text>
          {update.isCritical && <Icon name="forward" color={color} size={20} />}
        </Press>
        {!update.isCritical && (
          <>
            <View style={[styles.divider, { backgroundColor: color }]} />
            <Press role="button" label={t('common.close')} style={styles.close} onPress={() => markHidden(hideId)}>
              <Icon name="close" color={color} size={20} />
            </Press>
          </>
        )}
      </View>
    </Animated.View>
  );
}

/**
 * The place spans the full width only to centre the pill; box-none lets touches beside it through
 * to the list.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  pill: { flexDirection: 'row', alignItems: 'center', borderRadius: 22, height: 44 },
  main: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 44, paddingHorizontal: 16 },
  divider: { width: StyleSheet.hairlineWidth, height: 20, opacity: 0.5 },
  close: { height: 44, paddingLeft: 10, paddingRight: 14, justifyContent: 'center' },
});
