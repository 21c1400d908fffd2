/*
 * Opens a dialog of four switches and hands the chosen filter back through a callback. The choice
 * lives in an observable made for each opening: the switches write to it, the view renders from
 * it, and apply reads it once the dialog is closed. The caller hears nothing while switches are
 * being moved.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import type { HintFilter } from '@/sync/jettons/hintFilter';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { outOfReach } from '@/ui/components/outOfReach';
import { RoundButton } from '@/ui/components/RoundButton';
import { type DialogHandle, openDialog } from '@/ui/feedback/dialogs';
import { floating } from '@/ui/feedback/floating';
import { observable, useObservable } from '@/ui/feedback/observable';
import { useFolding } from '@/ui/sections/useFolding';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { switched } from '../data/listedTokens';

type Filter = readonly HintFilter[];

/** Lets the user say which kinds of tokens are shown. Every way out of it applies the choice. */
export function openFilterDialog(applied: Filter, onApply: (filter: Filter) => void): DialogHandle {
  const selection = observable(applied);
  // Shared by the button and onDismiss. onApply runs only if close() returns a truthy value. The
  // function reads `dialog`, which is assigned by the next statement, so it must not run before
  // openDialog has returned.
  const apply = () => dialog.close() && onApply(selection.get());
  const dialog: DialogHandle = openDialog({
    label: t('common.show'),
    view: <FilterDialog selection={selection} onApply={apply} />,
    onDismiss: apply,
  });
  return dialog;
}

function FilterDialog({
  selection,
  onApply,
}: {
  selection: ReturnType<typeof observable<Filter>>;
  onApply: () => void;
}) {
  const theme = useTheme();
  const leftOut = useObservable(selection);
  // Scams are among the unverified.
  const isScamFolded = leftOut.includes('verified');
  const unfolded = useFolding(isScamFolded, isScamFolded ? 0 : 1);
  // Halfway, at 0.5, the row is 36 high and half transparent. At 0 it takes no room but stays
  // mounted, and a 'scam' key in the selection stays as it was.
  const folding = useAnimatedStyle(() => ({ height: 72 * unfolded.get(), opacity: unfolded.get() }));

  // The selection holds what is left out, so a switch is on when its key is absent: with ['scam'],
  // turning 'hidden' off gives ['scam', 'hidden']. The change starts from selection.get(), not
  // from the rendered leftOut, so quick changes build on each other.
  const switchFor = (key: HintFilter, title: string) => (
    <ItemSwitch
      title={title}
      value={!leftOut.includes(key)}
      onChange={() => selection.set(switched(selection.get(), key))}
    />
  );
  return (
    <View style={[styles.card, floating(theme), { backgroundColor: theme.elevation }]}>
      <Text role="heading" style={[Typography.semiBold20_28, styles.title, { color: theme.textPrimary }]}>
        {t('common.show')}
      </Text>
      <ItemDivider marginVertical={0} />
      {switchFor('verified', t('common.unverified'))}
      <Animated.View style={[styles.folding, folding]} {...outOfReach(isScamFolded)}>
        {switchFor('scam', 'SCAM')}
      </Animated.View>
      {switchFor('balance', t('jetton.emptyBalance'))}
      {switchFor('hidden', t('jetton.hidden'))}
      <RoundButton title={t('common.apply')} onPress={onApply} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { margin: 'auto', width: 340, maxWidth: '90%', borderRadius: 20 },
  title: { padding: 20, paddingBottom: 16 },
  folding: { overflow: 'hidden' },
  button: { margin: 20, marginTop: 8 },
});
