import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { isWeb } from '@/platform/os';

/** The platform's spinner. Phones calm theirs by themselves when less motion is asked for; in the browser it stands. */
export function Spinner(props: ActivityIndicatorProps) {
  const isCalm = useReducedMotion();
  return <ActivityIndicator {...props} animating={!(isWeb && isCalm)} hidesWhenStopped={false} />;
}
