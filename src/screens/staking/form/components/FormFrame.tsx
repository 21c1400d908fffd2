import type { ComponentType, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useAccountOrLeave } from '../../data/useAccountOrLeave';

interface FormFrameProps {
  title: string;
  button: { title: string; disabled?: boolean; loading?: boolean; onPress: () => void };
  children: ReactNode;
}

/** A sheet of cards with one button, which stays above the keyboard. */
export function FormFrame({ title, button, children }: FormFrameProps) {
  return (
    <SettingsScreen title={title}>
      <Content>{children}</Content>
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
  footer: { padding: 16, paddingBottom: isIos ? 0 : 16, gap: 12 },
});
