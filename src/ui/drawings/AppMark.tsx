import { Image } from 'expo-image';
import splash from '../../../assets/ic-splash.png';
import splashDark from '../../../assets/ic-splash-dark.png';
import { useTheme } from '../theme/ThemeProvider';

/** The app's sign and name, as the system shows them while the app starts. */
export function AppMark() {
  const theme = useTheme();
  return (
    <Image source={theme.style === 'dark' ? splashDark : splash} style={{ width: 147, height: 175 }} aria-hidden />
  );
}
