import { Text } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Above a section of a list from which an asset is picked. */
export const ListHeading = ({ title }: { title: string }) => (
  <Text role="heading" aria-level={2} style={[Typography.semiBold20_28, { color: useTheme().textPrimary }]}>
    {title}
  </Text>
);
