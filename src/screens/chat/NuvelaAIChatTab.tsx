import { KeyboardAvoidingView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { fragment, useParams } from '@/navigation/fragment';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { ChatScreen } from './components/ChatScreen';

/** The chat of cards mode. Its conversation lasts while the tab bar shows it. */
export const NuvelaAIChatTab = fragment(NuvelaAIChatTabScreen);

function NuvelaAIChatTabScreen() {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  const { userId } = useParams<'AIChatTab'>();
  const { top } = useSafeAreaInsets();
  const overlap = useTabBarOverlap();
  useStatusBarOnFocus();
  return (
    // On Android too: an app that draws from edge to edge isn't made lower. The keyboard covers the tab bar.
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={-overlap}
      style={{ flex: 1, backgroundColor: theme.backgroundPrimary }}
    >
      <View style={{ flex: 1, paddingTop: top, paddingBottom: overlap }}>
        <ChatScreen
          isTab
          userId={userId}
          header={(title, clear) => (
            <ScreenHeader
              titleComponent={title}
              onBackPressed={goBack}
              rightButton={clear}
              style={{ paddingHorizontal: 16 }}
            />
          )}
        />
      </View>
    </KeyboardAvoidingView>
  );
}
