/*
 * Draws the whole icon set at two sizes with names beneath, then icons in use: with a dot, inside
 * a coloured disc, and the verified mark at three sizes. The grid is built from the keys of
 * iconPaths, so an icon added there appears here without a change.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DottedIcon } from '@/ui/icons/DottedIcon';
import { Icon } from '@/ui/icons/Icon';
import { type IconName, iconPaths } from '@/ui/icons/paths';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';

/**
 * Object.keys is typed as string[], so the cast restores the names that Icon accepts.
 */
const names = Object.keys(iconPaths) as IconName[];
/**
 * The first tab is coloured as the active one, the others as inactive, so the order decides which
 * icon is highlighted.
 */
const tabs = ['home', 'history', 'browser', 'assistant', 'settings'] as const;
const actions = ['buy', 'arrowDown', 'swap', 'arrowUp', 'scan'] as const;

export function Icons() {
  const theme = useTheme();
  const dot = { dotColor: theme.accentRed, borderColor: theme.backgroundPrimary };
  return (
    <>
      <Sample name="24 and 12" style={styles.grid}>
        {names.map((name) => (
          <View key={name} style={styles.icon}>
            <View style={styles.sizes}>
              <Icon name={name} color={theme.textPrimary} />
              <Icon name={name} size={12} color={theme.textPrimary} />
            </View>
            <Text numberOfLines={1} style={[styles.name, { color: theme.textSecondary }]}>
              {name}
            </Text>
          </View>
        ))}
      </Sample>
      <Sample name="Something waits" row>
        {tabs.map((name, index) => (
          <DottedIcon key={name} name={name} color={index === 0 ? theme.accent : theme.iconNav} {...dot} />
        ))}
      </Sample>
      <Sample name="In a disc" row>
        {actions.map((name) => (
          <View key={name} style={[styles.disc, { backgroundColor: theme.accent }]}>
            <Icon name={name} size={20} color={theme.white} />
          </View>
        ))}
      </Sample>
      <Sample name="Verified, 32, 20, 10" row>
        <VerifiedIcon size={32} />
        <VerifiedIcon size={20} />
        <VerifiedIcon size={10} />
      </Sample>
    </>
  );
}

/**
 * Six cells of 16.66% make 99.96% and fit one row; 16.67% would make 100.02% and push the sixth
 * down. A horizontal gap would do the same, so gap is 0 and only rowGap separates. The disc's
 * radius is half its side.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 0, rowGap: 16 },
  icon: { width: '16.66%', alignItems: 'center', gap: 4 },
  sizes: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { fontSize: 9 },
  disc: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
