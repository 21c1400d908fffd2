import { memo } from 'react';
import { View } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

interface ItemDividerProps {
  marginHorizontal?: number;
  marginVertical?: number;
}

export const ItemDivider = memo(function ItemDivider(props: ItemDividerProps) {
  const { marginHorizontal = 20, marginVertical = 16 } = props;
  const theme = useTheme();
  return <View style={{ height: 1, backgroundColor: theme.divider, marginHorizontal, marginVertical }} />;
});
