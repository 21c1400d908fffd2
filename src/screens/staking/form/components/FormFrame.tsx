import { type ComponentType, createContext, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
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
  const { listRef, onListLayout, ...sight } = useCardInSight();
  return (
    <SettingsScreen title={title}>
      <ScrollView
        ref={listRef}
        onLayout={onListLayout}
        keyboardShouldPersistTaps="handled"
        style={styles.fill}
        contentContainerStyle={styles.content}
      >
        <CardSight value={sight}>{children}</CardSight>
      </ScrollView>
      <View style={styles.footer}>
        {button.loading ? <LoadingNote /> : null}
        <RoundButton {...button} />
      </View>
    </SettingsScreen>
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
  footer: { padding: 16, paddingBottom: isIos ? 0 : 16, gap: 12 },
});
