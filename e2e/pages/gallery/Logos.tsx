/*
 * Lays out the app's logo tables and drawings at the sizes named in the sample titles, so that a
 * broken or badly cropped picture can be seen. The tables are walked by their entries, which means
 * a new logo or drawing appears here without a change. Round turns a table of pictures into
 * circles, and Sample gives each set its title and layout.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { logos } from '@/core/money/logos';
import type { Picture } from '@/platform/picture';
import { chains, coins, groups } from '@/ui/logos/coins';
import * as drawings from '@/ui/logos/drawings';
import { SpamLabel } from '@/ui/logos/SpamLabel';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';

export function Logos() {
  const theme = useTheme();
  // These two are taken out because they need their own size or background. Whatever else the
  // module exports is drawn at 54 by 54, so each export has to be a component that accepts width
  // and height.
  const { ChangellyBigLogo, IcSupportMain, ...marks } = drawings;
  return (
    <>
      <Sample name="Coins, 72, 46, 24" row>
        {[72, 46, 24].map((size) => (
          <Round key={size} pictures={coins} size={size} />
        ))}
      </Sample>
      <Sample name="Chains, 46, 21" row>
        <Round pictures={chains} size={46} />
        <Round pictures={chains} size={21} />
      </Sample>
      <Sample name="Groups" row>
        <Round pictures={groups} size={46} />
      </Sample>
      <Sample name="Parties" style={styles.grid}>
        {Object.entries(logos).map(([name, source]) => (
          <View key={name} style={styles.party}>
            <Round pictures={{ source }} size={46} />
            <Text numberOfLines={1} style={[styles.name, { color: theme.textSecondary }]}>
              {name.slice('Img_'.length)}
            </Text>
          </View>
        ))}
      </Sample>
      <Sample name="Parties, 24" row>
        <Round pictures={logos} size={24} />
      </Sample>
      <Sample name="Drawings" row>
        {Object.entries(marks).map(([name, Mark]) => (
          <Mark key={name} width={54} height={54} />
        ))}
        <ChangellyBigLogo width={88} height={20} color={theme.textSecondary} />
        <View style={[styles.header, { backgroundColor: theme.backgroundUnchangeable }]}>
          <IcSupportMain width={34} height={34} />
        </View>
      </Sample>
      <Sample name="Spam" row>
        <Text style={{ color: theme.textPrimary }}>A name</Text>
        <SpamLabel />
      </Sample>
    </>
  );
}

/**
 * Returns a bare array with no wrapper, so the surrounding Sample or View spaces the images. Half
 * the size as radius makes a circle: 46 gives 23.
 */
function Round({ pictures, size }: { pictures: Record<string, Picture>; size: number }) {
  return Object.entries(pictures).map(([name, source]) => (
    <Image key={name} source={source} style={{ width: size, height: size, borderRadius: size / 2 }} alt="" />
  ));
}

/**
 * Six parties fit in a line, as 6 × 16.66% is 99.96%. The zero gap replaces Sample's gap of 12,
 * which would push the sixth onto the next line.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 0, rowGap: 12 },
  party: { width: '16.66%', alignItems: 'center', gap: 2 },
  name: { fontSize: 9, maxWidth: 56 },
  header: { padding: 8, borderRadius: 12 },
});
