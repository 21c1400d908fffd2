/*
 * Draws the shared ChatScreen on an elevated background with a sheet header, whose close button
 * goes back. The route's userId and initMessage are handed on, so the opener can choose the chat's
 * user and its first message.
 */
import { View } from 'react-native';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { ChatScreen } from './components/ChatScreen';

/** The chat that the card site opens. Its conversation ends with it. */
export const NuvelaAIChatFragment = fragment(NuvelaAIChatScreen);

/**
 * Hoisted as a function declaration, which is why fragment can take it above.
 */
function NuvelaAIChatScreen() {
  const { goBack } = useTypedNavigation();
  const { userId, initMessage } = useParams<'NuvelaAIChat'>();
  return (
    <View style={{ flex: 1, backgroundColor: useTheme().elevation }}>
      <SettingsScreen header={false}>
        <ChatScreen
          isTab={false}
          userId={userId}
          initMessage={initMessage}
          header={(title, clear) => <SheetHeader titleComponent={title} leftButton={clear} onClosePressed={goBack} />}
        />
      </SettingsScreen>
    </View>
  );
}
