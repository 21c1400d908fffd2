/*
 * Draws one account as a row: a strip of its cards above its name, or a single line where there is
 * no strip. Presses from the row and from single cards meet in `open`, which either calls the
 * caller's handler or opens a page. The parts are built once and then placed in one of three
 * layouts, depending on the strip and on whether its cards are buttons. The strip reports back
 * whether it scrolls, and the swipe frame around the row needs that to leave it the drag.
 */
import { memo, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { NuvelaAppParams } from '@/navigation/params/card';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { hasDirectDeposit } from '@/sync/card/directDeposit';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { Press } from '@/ui/components/Press';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { offerAction, SwipeFrame } from '@/ui/components/SwipeRow';
import { getAccountName } from '@/ui/format/getAccountName';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useOpenCardPage } from '../../data/openCardPage';
import { useReadiness } from '../../data/readiness';
import type { Holder } from '../data/holder';
import { AccountBalance } from './AccountBalance';
import { AccountTitle } from './AccountTitle';
import { CardsStrip, STRIP_HEIGHT } from './CardsStrip';
import { DepositWarning } from './DepositWarning';
import { type RowSwipe, swipeOf } from './rowSwipe';

/**
 * The values must match the literals in the `content` prop, which the row compares with directly.
 */
export const NuvelaItemContentType = { BALANCE: 'balance', SELECT: 'select', NAVIGATION: 'navigation' } as const;

interface NuvelaAccountItemProps extends Holder, RowSwipe<GeneralNuvelaAccount> {
  account: GeneralNuvelaAccount;
  /** What stands at the right. */
  content?: { type: 'balance' | 'navigation' } | { type: 'select'; isSelected: boolean };
  /** Takes every press over. */
  onOpen?: () => void;
  /** Runs first on every press. */
  onBeforeOpen?: () => void;
  /** Turns on the warning of an account that takes no direct deposit, and follows its alert. */
  onWarningClick?: () => void;
  /** Shows the account's address under its name. */
  addressDescription?: boolean;
  /** Each card opens its own page. */
  cardsClickable?: boolean;
  /**
   * Drops the strip, and with it the tile that orders a card, from an account without cards.
   */
  hideCardsIfEmpty?: boolean;
  isFavorite?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Of the row's surface. */
  itemStyle?: StyleProp<ViewStyle>;
}

/**
 * The full height is made of 10 above the strip, 66 for the strip and the remaining 50 for the
 * line with the name. A vesting account has no strip and takes the height of an asset row instead.
 */
const HEIGHT = 126;
const TOP = 10;

/** Of a row that shows its balance and cards. */
export const accountRowHeight = ({ type }: GeneralNuvelaAccount): number =>
  type === 'vesting' ? ASSET_ITEM_HEIGHT : HEIGHT;

/** An account of the card service, with its cards. */
export const NuvelaAccountItem = memo(function NuvelaAccountItem(props: NuvelaAccountItemProps) {
  const { owner, account, content, onOpen, onBeforeOpen, onWarningClick, cardsClickable, style, itemStyle } = props;
  const theme = useTheme();
  const openPage = useOpenCardPage(props.isLedger);
  const isReady = useReadiness(owner).forRows;
  // False until the strip has been measured and found too narrow for its cards.
  const [stripScrolls, setStripScrolls] = useState(false);

  const ownPage = { type: 'account', id: account.id } as const;
  // `onOpen` replaces the navigation altogether, so the target is dropped then, even that of a
  // single card. Without it, `onEnrollType` names the account's page whichever target was pressed.
  const open = (target: NuvelaAppParams) => {
    onBeforeOpen?.();
    if (onOpen) onOpen();
    else openPage(target, { isReady, onEnrollType: ownPage });
  };

  const cards = account.cards ?? [];
  const isVesting = account.type === 'vesting';
  const hasStrip = !isVesting && !(props.hideCardsIfEmpty && cards.length === 0);
  // A warning needs a handler, an account without direct deposit that isn't vesting, and cards
  // that aren't buttons. The row is then dimmed and takes no press, which leaves the warning's
  // line to answer.
  const onWarning = isVesting || cardsClickable || hasDirectDeposit(account) ? undefined : onWarningClick;
  // Flattened because the strip has to fade into the colour that really shows. `itemStyle` comes
  // last, so its background wins over the theme's, as on the sheet that selects the main account.
  const surface = StyleSheet.flatten([{ backgroundColor: theme.surfaceOnBg }, itemStyle]);

  const swipe = swipeOf(props, account, getAccountName(account.type, account.accountIndex, account.name));
  // Shared by both buttons of the split layout, so that the balance and the name act alike.
  // Without a swipe, the spread of undefined adds nothing.
  const press = {
    role: content?.type === 'select' ? 'radio' : 'button',
    checked: content?.type === 'select' ? content.isSelected : undefined,
    onPress: () => open(ownPage),
    ...(swipe && offerAction(swipe.label, swipe.onAction)),
  } as const;

  const title = (
    <AccountTitle
      owner={owner}
      account={account}
      withAddress={props.addressDescription}
      isFavorite={props.isFavorite}
    />
  );
  // Without `onOpen` the strip draws plain faces, and a press on one goes to the button around
  // them.
  const strip = (
    <CardsStrip
      accountId={account.id}
      cards={cards}
      ground={String(surface?.backgroundColor)}
      onOpen={cardsClickable ? open : undefined}
      onScrollsChange={setStripScrolls}
    />
  );
  const end = (
    <View style={styles.end}>
      {content?.type === 'balance' ? <AccountBalance owner={owner} account={account} /> : null}
      {content?.type === 'select' ? <SelectionMark selected={content.isSelected} /> : null}
    </View>
  );
  const chevron =
    content?.type === 'navigation' ? (
      <Icon name="chevronRight" size={16} color={theme.iconPrimary} style={styles.chevron} />
    ) : null;

  // Cards that are buttons can't lie inside another button, so the balance and the name each get a
  // button of their own beside and below the strip. Otherwise one button holds everything, with
  // the strip or, for a vesting account or hidden empty cards, as a single line.
  const row = (
    <View style={[styles.surface, surface]}>
      {hasStrip && cardsClickable ? (
        <>
          <View style={styles.top}>
            {strip}
            <Press {...press} style={styles.endButton}>
              {end}
            </Press>
          </View>
          <Press {...press} style={[styles.line, styles.bottom]}>
            {title}
            {chevron}
          </Press>
        </>
      ) : (
        <Press {...press} disabled={!!onWarning} style={[styles.line, styles.whole, onWarning && styles.dimmed]}>
          {hasStrip ? (
            <View style={styles.fill}>
              <View style={styles.top}>
                {strip}
                {end}
              </View>
              <View style={[styles.line, styles.bottom]}>{title}</View>
            </View>
          ) : (
            <View style={[styles.line, styles.fill, styles.single]}>
              {title}
              {end}
            </View>
          )}
          {chevron}
        </Press>
      )}
      {onWarning ? <DepositWarning onCreate={onWarning} /> : null}
    </View>
  );
  // While the strip scrolls, the frame is told of the top 76 (10 and 66), where a sideways drag
  // belongs to the cards. At 0 the whole row can be swiped.
  return swipe ? (
    <SwipeFrame {...swipe} scrollingTop={stripScrolls ? TOP + STRIP_HEIGHT : 0} style={style}>
      {row}
    </SwipeFrame>
  ) : (
    <View style={style}>{row}</View>
  );
});

/**
 * `bottom` derives its height from the same constants as the row, so a taller strip needs a larger
 * `HEIGHT` or the name's line gets squeezed.
 */
const styles = StyleSheet.create({
  surface: { borderRadius: 20, overflow: 'hidden' },
  fill: { flex: 1 },
  // The surface would cut a focus ring outside of its buttons.
  line: { flexDirection: 'row', alignItems: 'center', outlineOffset: -2 },
  whole: { borderRadius: 20 },
  single: { minHeight: ASSET_ITEM_HEIGHT, paddingLeft: 20 },
  top: { flexDirection: 'row', alignItems: 'center', paddingTop: TOP },
  bottom: { minHeight: HEIGHT - TOP - STRIP_HEIGHT, paddingHorizontal: 20, paddingBottom: 14, borderRadius: 20 },
  end: { flexShrink: 1, paddingLeft: 8, paddingRight: 20 },
  endButton: { flexShrink: 1, alignSelf: 'stretch', justifyContent: 'center', outlineOffset: -2 },
  chevron: { marginRight: 20 },
  dimmed: { opacity: 0.5 },
});
