/*
 * Lists the exchanges that the user can choose from, each as a pressable row that navigates on.
 * SelectExchangeScreen decides which rows there are, and ExchangeItem draws one.
 */
import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { logos } from '@/core/money/logos';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Press } from '@/ui/components/Press';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { ChangellyLogo } from '@/ui/logos/drawings';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Lets the user choose who swaps. */
export const SelectExchangeFragment = fragment(SelectExchangeScreen);

function SelectExchangeScreen() {
  const theme = useTheme();
  const { goBack, navigate, navigateSwap } = useTypedNavigation();
  // Undefined when there is no account, which counts as not being a Ledger wallet: the DeDust row
  // is hidden only when this is true. Changelly is offered in either case.
  const isLedger = useScreenAccount()?.isLedger;
  return (
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      <SheetHeader title={t('common.exchanges')} onBackPressed={goBack} />
      <ScrollView contentContainerStyle={styles.list}>
        {isLedger ? null : (
          <ExchangeItem
            title="DeDust.io"
            logo={<Image source={logos.Img_Dedust} alt="" style={styles.logo} />}
            onPress={() => navigate('Dedust')}
          />
        )}
        <ExchangeItem title="Changelly" logo={<ChangellyLogo width={54} height={54} />} onPress={navigateSwap} />
      </ScrollView>
    </View>
  );
}

/**
 * The logo sits in a round frame that centres and clips it, so drawings of different sizes look
 * alike. The title takes the remaining width and is cut to one line.
 */
function ExchangeItem({ title, logo, onPress }: { title: string; logo: ReactNode; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press role="button" onPress={onPress} style={[styles.item, { backgroundColor: theme.surfaceOnElevation }]}>
      <View style={[styles.logo, styles.frame]}>{logo}</View>
      <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.fill, { color: theme.textPrimary }]}>
        {title}
      </Text>
    </Press>
  );
}

/**
 * The frame is a circle of 46 because its radius is half its side. The Changelly drawing of 54 is
 * larger by 8, so 4 is cut off on each side.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { gap: 16, padding: 16 },
  item: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, borderRadius: 20 },
  logo: { width: 46, height: 46, borderRadius: 23 },
  frame: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
