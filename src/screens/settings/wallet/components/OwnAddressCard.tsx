import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import type { Address } from '@/ton/address';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { Card } from '@/ui/components/Card';
import { Press } from '@/ui/components/Press';
import { useCopy } from '@/ui/feedback/useCopy';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface OwnAddressCardProps {
  address: Address;
  isLedger: boolean;
  disabled: boolean;
}

/** The whole address in the form that the user chose. A press copies it. */
export function OwnAddressCard({ address, isLedger, disabled }: OwnAddressCardProps) {
  const theme = useTheme();
  const copy = useCopy();
  const { isTestnet } = useNetwork();
  const bounceable = useOwnBounceable(isLedger);
  const text = address.toString({ testOnly: isTestnet, bounceable });
  const title = t('common.walletAddress');
  return (
    <Press role="button" label={`${title} ${text}`} disabled={disabled} onPress={() => copy(text, addressCopiedText())}>
      <Card>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{title}</Text>
        {/* As one text it would break at its hyphens, like a word. */}
        <View style={styles.characters}>
          {[...text].map((character, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a character is nothing but its place.
            <Text key={index} style={[Typography.regular17_24, { color: theme.textPrimary }]}>
              {character}
            </Text>
          ))}
        </View>
      </Card>
    </Press>
  );
}

const styles = StyleSheet.create({ characters: { flexDirection: 'row', flexWrap: 'wrap' } });
