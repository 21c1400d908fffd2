import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import { ScreenHeader } from '@/ui/components/ScreenHeader';

/** For a step that must not be closed without being tidied up: every way back runs `onBack`. */
export function StepHeader({ onBack }: { onBack: () => void }) {
  const navigation = useTypedNavigation();
  useBackKey(onBack);
  useEffect(() => {
    navigation.setOptions({ gestureEnabled: false });
    return () => navigation.setOptions({ gestureEnabled: true });
  }, [navigation]);
  return <ScreenHeader onBackPressed={onBack} style={styles.header} />;
}

const styles = StyleSheet.create({ header: { paddingHorizontal: 16 } });
