import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { SheetHeader } from './SheetHeader';
import { FieldSight, useFieldInSight } from './useFieldInSight';
import { useGoBack } from './useGoBack';

interface SettingsScreenProps {
  title?: string;
  /** Left by a back button, not by a cross. */
  hasBackButton?: boolean;
  /** Stands in place of the ordinary header. */
  header?: ReactNode;
  children?: ReactNode;
}

/**
 * The frame of a sheet: status bar, header and insets. It ends where the keyboard begins, on Android too: an app that draws
 * from edge to edge isn't made lower.
 */
export function SettingsScreen({ title, hasBackButton, header, children }: SettingsScreenProps) {
  const { top, bottom } = useSafeAreaInsets();
  const goBack = useGoBack();
  const wayOut = hasBackButton ? { onBackPressed: goBack } : { onClosePressed: goBack };
  return (
    // An iPhone's sheet begins below the top of the display, and keeps its own lower edge free.
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={isIos ? top + 32 : -bottom} style={styles.fill}>
      <View style={[styles.fill, isIos ? null : { paddingBottom: bottom }]}>
        {header ?? <SheetHeader title={title} {...wayOut} />}
        {children}
      </View>
    </KeyboardAvoidingView>
  );
}

/** The cards of a screen, one below the other. Over the keyboard they take taps, and the field in hand stays in sight. */
export function Content({ contentContainerStyle, children, ...props }: ScrollViewProps) {
  const { onList, onField, ...sight } = useFieldInSight();
  return (
    <ScrollView
      ref={onList}
      {...sight}
      keyboardShouldPersistTaps="handled"
      style={styles.fill}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      {...props}
    >
      <FieldSight value={onField}>{children}</FieldSight>
    </ScrollView>
  );
}

/** What stays in sight below the content. */
export const Buttons = ({ children }: { children: ReactNode }) => <View style={styles.buttons}>{children}</View>;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { padding: 16, gap: 16 },
  buttons: { paddingHorizontal: 16, paddingTop: 8, paddingBottom: isIos ? 0 : 16, gap: 16 },
});
