import { StyleSheet, View } from 'react-native';
import { ProductButton, PRODUCT_ICON_SIZE as SIZE } from '@/ui/assets/ProductButton';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface DappRequestButtonProps {
  title: string;
  subtitle: string;
  image?: string;
  onPress: () => void;
}

/** The row of a request that waits: the app's picture wears a red dot. */
export function DappRequestButton({ title, subtitle, image, onPress }: DappRequestButtonProps) {
  const theme = useTheme();
  const picture = (
    <>
      <WImage src={image} width={SIZE} height={SIZE} borderRadius={SIZE / 2} />
      <View style={[styles.dot, { backgroundColor: theme.accentRed, borderColor: theme.surfaceOnBg }]} />
    </>
  );
  return <ProductButton name={title} subtitle={subtitle} iconComponent={picture} onPress={onPress} />;
}

const styles = StyleSheet.create({
  dot: { position: 'absolute', top: 0, right: 0, width: 12, height: 12, borderRadius: 6, borderWidth: 2 },
});
