import { type ComponentType, createContext, type ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useCardInSight } from '@/ui/components/useCardInSight';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useAccountOrLeave } from '../../data/useAccountOrLeave';

interface FormFrameProps {
  title: string;
  button: { title: string; disabled?: boolean; loading?: boolean; onPress: () => void };
  children: ReactNode;
}

/** Where a card with a field says how it lies, and that it has the focus. */
export const CardSight = createContext<Pick<ReturnType<typeof useCardInSight>, 'onCardLayout' | 'onCardFocus'> | null>(
  null,
);

/** A sheet of cards with one button, which stays above the keyboard. */
export function FormFrame({ title, button, children }: FormFrameProps) {
  const { goBack } = useTypedNavigation();
  const { top, bottom } = useSafeAreaInsets();
  const { listRef, onListLayout, ...sight } = useCardInSight();
  return (
    // On Android the screen itself becomes lower. A sheet on iOS keeps its lower edge free by itself.
    <KeyboardAvoidingView enabled={isIos} behavior="padding" keyboardVerticalOffset={top + 32} style={styles.fill}>
      <SheetHeader title={title} onClosePressed={goBack} />
      <ScrollView
        ref={listRef}
        onLayout={onListLayout}
        keyboardShouldPersistTaps="handled"
        style={styles.fill}
        contentContainerStyle={styles.content}
      >
        <CardSight value={sight}>{children}</CardSight>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: isIos ? 0 : bottom + 16 }]}>
        {button.loading ? <LoadingNote /> : null}
        <RoundButton {...button} />
      </View>
    </KeyboardAvoidingView>
  );
}

/** Draws a form for the route's account, anew for another one. Without an account the screen closes. */
export function ForAccount({ Form }: { Form: ComponentType<{ account: ScreenAccount }> }) {
  const account = useAccountOrLeave();
  return account && <Form key={account.addressString} account={account} />;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { padding: 16, gap: 16 },
  footer: { padding: 16, gap: 12 },
});
