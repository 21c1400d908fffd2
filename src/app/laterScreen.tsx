import { type ComponentType, createElement, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { captureError } from '@/core/log';
import { ScreenFailure } from '@/navigation/ScreenBoundary';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { laterScreens } from './laterScreens';

export type LaterName = keyof typeof laterScreens;

let table: Record<LaterName, () => ComponentType<never>> | undefined;

/** One `import()` for all of them: what two files share, the bundler puts into a third that loads at start. */
export async function loadLaterScreens(): Promise<void> {
  table ??= (await import('./laterScreens')).laterScreens;
}

const made = new Map<string, ComponentType>();

/** A screen of `laterScreens.ts`, which waits for that file if it is opened too soon. */
export function laterScreen(name: LaterName): ComponentType {
  if (!made.has(name)) made.set(name, (props) => <Later name={name} props={props} />);
  return made.get(name)!;
}

function Later({ name, props }: { name: LaterName; props: object }) {
  const theme = useTheme();
  const [screens, setScreens] = useState(table);
  const [error, setError] = useState<unknown>();
  useEffect(() => {
    loadLaterScreens().then(
      () => setScreens(table),
      (failure) => {
        captureError(failure, 'screen:load');
        setError(failure);
      },
    );
  }, []);
  if (screens) return createElement(screens[name]() as ComponentType, props);
  if (error) return <ScreenFailure error={error} />;
  return (
    <View style={[styles.middle, { backgroundColor: theme.backgroundPrimary }]}>
      <LoadingIndicator simple />
    </View>
  );
}

const styles = StyleSheet.create({ middle: { flex: 1, alignItems: 'center', justifyContent: 'center' } });
