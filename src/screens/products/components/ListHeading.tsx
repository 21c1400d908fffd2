import { Text } from 'react-native';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Above a section of a list from which an asset is picked. */
export const ListHeading = ({ title }: { title: string }) => (
  <Text role="heading" style={[Typography.semiBold20_28, { color: useTheme().textPrimary }]}>
    {title}
  </Text>
);
