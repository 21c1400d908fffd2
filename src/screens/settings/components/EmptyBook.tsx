import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { Spinner } from '@/ui/components/Spinner';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Introduction } from './Introduction';

/** Says that a list of the address book is empty, once the book has been read. */
export function EmptyBook(introduction: ComponentProps<typeof Introduction>) {
  const theme = useTheme();
  if (useAddressBookContext().isRead) return <Introduction {...introduction} />;
  return (
    <View style={styles.waiting}>
      <Spinner color={theme.accent} aria-label={t('common.loading')} />
      <LoadingNote />
    </View>
  );
}

const styles = StyleSheet.create({ waiting: { gap: 16, paddingVertical: 32 } });
