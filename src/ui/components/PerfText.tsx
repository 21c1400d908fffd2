import { Text } from 'react-native';

/** The text element for long lists and for amounts. */
export const PerfText = Text;
