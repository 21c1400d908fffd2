import { View } from 'react-native';

/** The box for long lists. */
export const PerfView = View;
