import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { Spinner } from '../components/Spinner';
import { useTheme } from '../theme/ThemeProvider';
import { LoadingNote } from './WaitNote';

/** Stands where a list is, while nobody knows whether it has anything. */
export function Loading() {
  const theme = useTheme();
  return (
    <View style={styles.waiting}>
      <Spinner color={theme.accent} aria-label={t('common.loading')} />
      <LoadingNote />
    </View>
  );
}

const styles = StyleSheet.create({ waiting: { gap: 16, paddingVertical: 32 } });
