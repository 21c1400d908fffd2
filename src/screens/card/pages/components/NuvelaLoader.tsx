/*
 * Draws what covers a card page, or the exchanges page, while it loads. Both loaders hand
 * PageLoader a function to render with, and PageLoader calls it with a flag that turns true once
 * the wait has outlasted `patience`. That flag goes two ways from there: to the skeleton, which
 * makes room, and to WithPanel, which adds the panel with the reload and support actions below it.
 */
import type { ComponentType, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { NuvelaAppParamsType } from '@/navigation/params/card';
import { useSupport } from '@/navigation/support/useSupport';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { AnimatedCards } from './AnimatedCards';
import { type LongLoadActions, LongLoadPanel } from './LongLoadPanel';
import { type LoaderState, PageLoader } from './PageLoader';
import {
  AccountPlaceholder,
  CardPlaceholder,
  ExchangesPlaceholder,
  ON_HEADER,
  type PlaceholderProps,
  SettingsPlaceholder,
  TransactionsPlaceholder,
  useBarTop,
} from './placeholders';

/**
 * A type without an entry, such as `create`, gets the moving cards, and those come without the
 * panel however long the wait lasts.
 */
const skeletons: Partial<Record<NuvelaAppParamsType, ComponentType<PlaceholderProps>>> = {
  account: AccountPlaceholder,
  prepaid: CardPlaceholder,
  card: CardPlaceholder,
  transactions: TransactionsPlaceholder,
  settings: SettingsPlaceholder,
};

/** The skeleton of the page that is coming, or moving cards where it has none. */
export function NuvelaLoader({ type, onReload, ...state }: LoaderState & { type: NuvelaAppParamsType }) {
  const theme = useTheme();
  const { onSupport } = useSupport();
  const Skeleton = skeletons[type];
  const barTop = useBarTop(Skeleton === AccountPlaceholder || Skeleton === CardPlaceholder);
  // The bar is 44 high and centres a circle of 32, so (44 - 32) / 2 = 6 puts the button exactly
  // over the skeleton's left circle.
  const closeStyle = { top: barTop + 6, backgroundColor: type === 'account' ? ON_HEADER : theme.surfaceOnBg };
  return (
    <PageLoader {...state} type={type} patience={5000} closeStyle={closeStyle}>
      {(showClose) =>
        Skeleton ? (
          <WithPanel isLate={showClose} onReload={onReload} onSupport={onSupport}>
            <Skeleton showClose={showClose} />
          </WithPanel>
        ) : (
          <AnimatedCards>
            <LoadingNote />
          </AnimatedCards>
        )
      }
    </PageLoader>
  );
}

export function ExchangesLoader({ loaded, onWayOut, ...actions }: LoaderState & LongLoadActions) {
  const theme = useTheme();
  // This `left` replaces the 16 of PageLoader's own style, as `closeStyle` comes later in the
  // style array.
  const closeStyle = { top: 32, left: 32, backgroundColor: theme.backgroundPrimary };
  return (
    <PageLoader loaded={loaded} onWayOut={onWayOut} patience={7000} closeStyle={closeStyle}>
      {(showClose) => (
        <WithPanel isLate={showClose} {...actions}>
          <ExchangesPlaceholder />
        </WithPanel>
      )}
    </PageLoader>
  );
}

function WithPanel({ isLate, children, ...actions }: LongLoadActions & { isLate: boolean; children: ReactNode }) {
  return (
    <>
      <View style={styles.skeleton}>{children}</View>
      {isLate ? <LongLoadPanel {...actions} /> : null}
    </>
  );
}

/**
 * The skeleton gives way when the panel needs the height, and what no longer fits is cut off
 * instead of running under the panel.
 */
const styles = StyleSheet.create({ skeleton: { flexShrink: 1, overflow: 'hidden' } });
