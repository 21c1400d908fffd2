import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ReactElement } from 'react';
import { isIos } from '@/platform/os';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';

function StatusBarOfKind({ presentation }: Pick<NativeStackNavigationOptions, 'presentation'>): null {
  const isSheet = isIos && presentation !== undefined && presentation !== 'fullScreenModal';
  // Behind a sheet iOS dims the screen below.
  useStatusBarOnFocus(isSheet ? 'light' : undefined);
  return null;
}

interface LayoutProps {
  options: NativeStackNavigationOptions;
  children: ReactElement;
}

/** Suits the status bar to each screen of the root stack. It stands first, so that a screen with another wish has its way. */
export const rootLayout = ({ options, children }: LayoutProps) => (
  <>
    <StatusBarOfKind presentation={options.presentation} />
    {children}
  </>
);
