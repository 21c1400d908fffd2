/*
 * Builds the title, the clear button and the body of a chat, and lets the caller's header function
 * place the first two. The body shows a note until there is a user, then a strip while the chat
 * view's code loads or after that has failed, and at last the conversation. The code starts
 * loading on mount, without waiting for the user.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import type { NuvelaAIChatParams } from '@/navigation/params/chat';
import { useToastMargin } from '@/navigation/tabBar';
import { HeaderButton } from '@/ui/components/HeaderButton';
import { useToaster } from '@/ui/feedback/Toasts';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useChatUser } from '../data/useChatUser';
import type { AIChatHandle } from './AIChatComponent';
import { ConnectionStrip } from './ConnectionStrip';

/** Toasts leave the field free. */
const FIELD_HEIGHT = 52;

/** The one way to the chat view. With a second, the bundler would put what they share into the start. */
const loadChatView = () => import('./AIChatComponent');

function useChatView() {
  // Keeps the whole module, since setView would call a bare component as an updater function.
  const [view, setView] = useState<Awaited<ReturnType<typeof loadChatView>>>();
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    if (hasFailed) return;
    loadChatView().then(setView, (error) => {
      captureError(error, 'aiChat:load');
      setFailed(true);
    });
  }, [hasFailed]);
  // Clearing the flag is all a retry needs: the effect depends on it and loads again.
  return { view, hasFailed, retry: () => setFailed(false) };
}

/** What the screen was opened with is that wallet's. It ends for good when another is selected underneath. */
function useOwnParams(params: NuvelaAIChatParams, walletKey: string): NuvelaAIChatParams {
  // Null is final. Opened for wallet A, it turns null when B is selected, and going back to A
  // doesn't restore the parameters.
  const [openedFor, setOpenedFor] = useState<string | null>(walletKey);
  // Set while rendering, so React draws again before any child sees the old state. The return
  // below already gives an empty object in this pass.
  if (openedFor !== null && openedFor !== walletKey) setOpenedFor(null);
  return openedFor === walletKey ? params : {};
}

interface ChatScreenProps extends NuvelaAIChatParams {
  isTab: boolean;
  /** Puts the two into the screen's header. */
  header: (title: ReactNode, clearButton: ReactNode) => ReactNode;
}

/** Header and body of both chat screens. */
export function ChatScreen({ isTab, header, ...params }: ChatScreenProps) {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const { userId, isLoading, walletKey, conversationKey } = useChatUser();
  // Once the parameters are dropped, the chat falls back to the selected wallet's own user and has
  // no initial message.
  const { userId: givenId, initMessage } = useOwnParams(params, walletKey);
  const { view, hasFailed, retry } = useChatView();
  // Empty until the chat view is mounted, so the clear button does nothing before that.
  const chat = useRef<AIChatHandle>(null);
  const toaster = useToaster();
  const marginBottom = useToastMargin() + FIELD_HEIGHT;

  const title = (
    <View style={styles.title}>
      <Text
        role="heading"
        numberOfLines={1}
        style={[Typography.semiBold17_24, styles.name, { maxWidth: 0.6 * width, color: theme.textPrimary }]}
      >
        {t('aiChat.title')}
      </Text>
      <View style={[styles.badge, { backgroundColor: theme.surfaceOnElevation }]}>
        <Text style={[Typography.semiBold15_20, { color: theme.accent }]}>Beta</Text>
      </View>
    </View>
  );
  // After a failed load there is no conversation to clear, and the same button tries the load
  // again.
  const clearButton = (
    <HeaderButton label={t('aiChat.clearHistory')} onPress={() => (hasFailed ? retry() : chat.current?.clearHistory())}>
      <Icon name="reload" color={theme.iconNav} />
    </HeaderButton>
  );

  // The key joins the conversation and the given user, so a change of either mounts a new chat
  // with its own connection, and no messages are carried over from the one before.
  return (
    <>
      {header(title, clearButton)}
      <View style={styles.body}>
        {!userId ? (
          <Text style={[Typography.medium15_20, styles.notice, { color: theme.textSecondary }]}>
            {t(isLoading ? 'aiChat.loadingProfile' : 'aiChat.profileNotAvailable')}
          </Text>
        ) : view ? (
          <view.AIChatComponent
            key={`${conversationKey} ${givenId}`}
            ref={chat}
            userId={givenId || userId}
            isTab={isTab}
            initMessage={initMessage}
            onError={(message) => toaster.show({ message, type: 'error', marginBottom })}
            persistHistory={false}
            showConnectionStatus
          />
        ) : (
          <ConnectionStrip isConnecting={!hasFailed} connect={retry} />
        )}
      </View>
    </>
  );
}

/**
 * The title spans the full width, so it lets presses through to whatever lies beneath it. The
 * notice is centred vertically by its automatic margins.
 */
const styles = StyleSheet.create({
  title: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    width: '100%',
    // Clear of the buttons at both ends.
    paddingHorizontal: 40,
    pointerEvents: 'none',
  },
  name: { flexShrink: 1 },
  badge: { paddingHorizontal: 8, paddingVertical: 2, borderRadius: 16 },
  body: { flex: 1, marginTop: 16 },
  notice: { marginVertical: 'auto', paddingHorizontal: 32, ...centredText },
});
