import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { ReactElement } from 'react';
import { type ScrollViewInstance, StyleSheet } from 'react-native';
import { renderStillScroll, StillWhileHidden } from '@/ui/components/StillWhileHidden';
import { FieldSight, useFieldInSight } from '@/ui/components/useFieldInSight';
import { ContactItemView } from './ContactItemView';

interface ContactListProps {
  /** Keys of the address book. */
  addresses: readonly string[];
  onPress: (address: string) => void;
  header?: ReactElement;
}

/** Only rows in sight are drawn, and only they ask what kind of contract they are. */
export function ContactList({ addresses, onPress, header }: ContactListProps) {
  const { onList, onField, onLayout } = useFieldInSight();
  const keepScroller = (flashList: FlashListRef<string> | null) =>
    onList((flashList?.getNativeScrollRef() ?? null) as ScrollViewInstance | null);
  return (
    <StillWhileHidden>
      <FlashList
        ref={keepScroller}
        onLayout={onLayout}
        renderScrollComponent={renderStillScroll}
        data={addresses}
        keyExtractor={(address) => address}
        renderItem={({ item }) => <ContactItemView addressFriendly={item} onPress={onPress} />}
        ListHeaderComponent={header && <FieldSight value={onField}>{header}</FieldSight>}
        // Else the list follows its first row when a search brings others back above it.
        maintainVisibleContentPosition={{ disabled: true }}
        keyboardShouldPersistTaps="handled"
        contentInsetAdjustmentBehavior="automatic"
        contentContainerStyle={styles.content}
      />
    </StillWhileHidden>
  );
}

const styles = StyleSheet.create({ content: { paddingHorizontal: 16, paddingVertical: 8 } });
