/*
 * Draws a transaction of two or more messages as one ringed circle with up to six small avatars in
 * it. The outer component works out the geometry from the number of messages alone. The inner one
 * looks up the recipient of its message and adds the marks for spam, verified jettons and the
 * user's own card accounts, then leaves the drawing to `PartyAvatar`.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import type { PreparedMessage } from '@/sync/history/prepareMessages';
import { useKnownJettons } from '@/sync/jettons/known';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { circle, clipped } from '@/ui/avatars/circle';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useCounterparty } from '../data/counterparty';
import { useSpamCheckContext } from '../data/spam';
import { PartyAvatar, type PartyAvatarProps } from './PartyAvatar';

type Look = Pick<PartyAvatarProps, 'icProps' | 'showSpamBadge' | 'borderColor' | 'borderWidth'> & { size: number };

interface BatchAvatarsProps extends Look {
  messages: readonly PreparedMessage[];
  /** Inside the ring. */
  backgroundColor?: string;
}

/** A batch may have 255 messages. Those after these would lie outside the circle. */
const MOST_IN_SIGHT = 6;

/** The picture of a transaction with several messages: a small avatar for each. */
export const BatchAvatars = memo(function BatchAvatars(props: BatchAvatarsProps) {
  const theme = useTheme();
  const { messages, size, icProps, showSpamBadge, borderWidth = 2 } = props;
  // Also borders the second avatar of a pair. The two overlap in the middle, and a border in the
  // colour behind them sets them apart.
  const backgroundColor = props.backgroundColor ?? theme.backgroundPrimary;
  const count = messages.length;
  // Hooks must stay above this return, or their number would change with the count.
  if (count < 2) return null;

  const inner = size - borderWidth;
  // With a size of 46 and a border of 2 the inner circle is 44 wide. Two messages then get avatars
  // of 22, three about 19.1, four about 16.9, and five or more 22 again.
  const small = { icProps, showSpamBadge, size: inner / (count === 3 ? 2.3 : count === 4 ? 2.6 : 2) };
  // Three avatars wrap into two rows. The padding moves them all down by 7% of the size, and the
  // negative margin draws the rows closer together.
  const isThree = count === 3;
  return (
    <View style={[clipped, circle(size), { backgroundColor: props.borderColor ?? theme.surfaceOnElevation }]}>
      <View style={[clipped, circle(inner), styles.rows, { backgroundColor }, isThree && { paddingTop: size * 0.07 }]}>
        {count === 2 ? (
          <>
            <View style={styles.first}>
              <BatchAvatar message={messages[0]!} {...small} />
            </View>
            <View style={styles.second}>
              <BatchAvatar message={messages[1]!} {...small} borderWidth={1} borderColor={backgroundColor} />
            </View>
          </>
        ) : (
          messages.slice(0, MOST_IN_SIGHT).map((message, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a transaction's messages never change
            <View key={index} style={isThree && { marginTop: -size * 0.056 }}>
              <BatchAvatar message={message} {...small} />
            </View>
          ))
        )}
      </View>
    </View>
  );
});

function BatchAvatar({ message: { address, target }, ...look }: Look & { message: PreparedMessage }) {
  const network = useNetwork();
  const { masters } = useKnownJettons(network.isTestnet);
  const { isDenyAddress, spamWallets } = useSpamCheckContext();
  const ownAccounts = useOwnNuvelaAccounts();
  // Only an address is given, so the form shown follows the user's setting and a contact's name
  // comes before a well-known one.
  const party = useCounterparty({ address: target });
  // The colour and the list of spam wallets go by the message's `address`, but the name, the deny
  // list and the other marks by its `target`. Don't swap the two.
  const sentTo = addressKey(address, network);
  return (
    <PartyAvatar
      party={party}
      backgroundColor={avatarColor(sentTo, party.walletSettings?.color)}
      spam={isDenyAddress(party.friendly) || spamWallets.includes(sentTo)}
      verified={masters.has(party.friendly)}
      forcedAvatar={ownAccounts.has(party.friendly) ? 'nuvela' : undefined}
      {...look}
    />
  );
}

const styles = StyleSheet.create({
  rows: { flexDirection: 'row', flexWrap: 'wrap', alignContent: 'center' },
  first: { position: 'absolute', left: '10%', top: '10%' },
  second: { position: 'absolute', right: '10%', bottom: '10%' },
});
