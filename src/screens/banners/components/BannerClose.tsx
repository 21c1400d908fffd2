import { StyleSheet } from 'react-native';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** Lies over a banner's corner. It stands beside the banner's own pressable area, never inside it. */
export function BannerClose({ onPress }: { onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press role="button" label={t('common.close')} onPress={onPress} style={styles.close}>
      <Icon name="close" color={theme.iconUnchangeable} />
    </Press>
  );
}

const styles = StyleSheet.create({
  close: { position: 'absolute', top: 10, right: 10, borderRadius: 12 },
});
