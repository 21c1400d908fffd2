/*
 * Lays out what the review and the report have in common: the app's head, the fields passed as
 * children, and the button that sends. The caller holds the values of the fields, decides through
 * `canSend` whether they suffice, and does the sending in `post`. The form only turns the outcome
 * into thanks or an alert.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { domainOf } from '@/core/links/domains';
import { errorText, warn } from '@/core/log';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useAppData } from '@/sync/apps/useAppData';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content } from '@/ui/components/SettingsScreen';
import { WImage } from '@/ui/components/WImage';
import { showAlert } from '@/ui/feedback/showAlert';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

export interface FeedbackProps {
  url: string;
  /** Of the wallet that speaks. */
  address: string;
}

interface FeedbackFormProps {
  /**
   * Also the start of the text keys: "report" leads to "report.posted" and "report.error".
   */
  kind: 'review' | 'report';
  url: string;
  canSend: boolean;
  /**
   * Called at each press of the button. The value it resolves to is ignored, but it has to reject
   * on failure, or the user is thanked for something that wasn't sent.
   */
  post: () => Promise<unknown>;
  children: ReactNode;
}

/** The app's picture and name, the fields, and "Send". After a failure the fields stay as they are. */
export function FeedbackForm({ kind, url, canSend, post, children }: FeedbackFormProps) {
  const theme = useTheme();
  const navigation = useTypedNavigation();
  const app = useAppData(url);

  const thank = () => {
    // The user may have left while the post was under way. The thanks would then come up over a
    // screen they have nothing to do with.
    if (!navigation.base.isFocused()) return;
    navigation.navigateAlert({ title: t(`${kind}.posted`), message: t('review.postedDescription') }, true);
  };
  // Has no check of the focus, unlike the thanks: a failure is told even after the user has moved
  // on.
  const sayFailure = (error: unknown) => {
    warn(errorText(error));
    showAlert(t(`${kind}.error`));
  };

  return (
    <>
      <Content>
        <View style={styles.app}>
          <WImage
            src={app?.image?.preview256}
            blurhash={app?.image?.blurhash}
            width={72}
            height={72}
            borderRadius={16}
          />
          <Text role="heading" style={[Typography.semiBold24_30, styles.title, { color: theme.textPrimary }]}>
            {app?.title ?? domainOf(url)}
          </Text>
          {app ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{domainOf(url)}</Text> : null}
        </View>
        {children}
      </Content>
      <Buttons>
        <RoundButton title={t('common.send')} disabled={!canSend} action={() => post().then(thank, sayFailure)} />
      </Buttons>
    </>
  );
}

/**
 * Keeps no text of its own. The props are spread into the input, so their names have to match
 * those of `ATextInput`.
 */
export function CommentField(field: { label: string; value: string; onValueChange: (text: string) => void }) {
  return (
    <Card holdsRows>
      <ATextInput {...field} multiline blurOnSubmit autoCapitalize="sentences" style={fieldInCard} />
    </Card>
  );
}

const styles = StyleSheet.create({
  app: { alignItems: 'center', gap: 12, marginBottom: 8 },
  title: { textAlign: 'center' },
});
