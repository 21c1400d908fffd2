/*
 * Draws one message of a batch as a card with a short title and a fuller list to unfold. Both
 * parts are fed by the same message and shares: the title gives each gain a Receiver, the details
 * give it GainRows. Amounts follow one rule in both places, so folding a card never hides that
 * coins leave along with a token. RecipientRow resolves the name and the marks of an address by
 * itself and is exported for use elsewhere.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { coinsText, operationText } from '@/ui/format/amountTexts';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import { SpamLabel } from '@/ui/logos/SpamLabel';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CoinsRow, TokenText, useExtraCurrencyLines } from '@/ui/transfer/amounts';
import { FeeRow } from '@/ui/transfer/FeeLine';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { CopiesAddress, useIsSpamRecipient, useRecipient } from '@/ui/transfer/parties';
import { CommentRow, Divided, Row } from '@/ui/transfer/rows';
import type { Gain, LoadedOrderMessage, TransferTarget } from '../data/loadedTransfer';
import { callsContract, isBurn, operationOf, type Shares } from '../data/summary';
import { CallNotes, MeantFor, MemoLine, NotActiveNote } from './notes';
import { NftRow, OwnContract } from './ownContracts';
import { useTarget } from './useTarget';

/**
 * Also handed to MeantFor in the title, so that both addresses there are cut in the same way.
 */
const shortened = (address: string) => ellipsiseAddress(address, { start: 10, end: 4 });

/**
 * The shares must be those of this very message and hold at least one gain, because Details reads
 * the first without a check.
 */
interface MessageProps {
  message: LoadedOrderMessage;
  shares: Shares;
  sender: Address;
  app?: OrderApp;
}

/** One message of a batch, folded until it is pressed. What it sends, and to whom, is seen without that. */
export const MessageCard = (props: MessageProps) => (
  <ItemCollapsible titleComponent={<Title {...props} />}>
    <Details {...props} />
  </ItemCollapsible>
);

/**
 * A gain counts as burnt only if the message is a burn and the gain has a token but no coins. If
 * coins go along, somebody receives them, and the name or address has to be shown. The raw address
 * serves as the key, so the gains of a message need distinct targets.
 */
const Title = ({ message, shares, sender, app }: MessageProps) => (
  <View style={styles.title}>
    <View style={styles.receivers}>
      {shares.gains.map((gain) => (
        <Receiver
          key={gain.target.address.toRawString()}
          gain={gain}
          sender={sender}
          isBurnt={isBurn(message.parties) && !!gain.token && !gain.coins}
        />
      ))}
    </View>
    <CallNotes messages={[message]} app={app} />
  </View>
);

interface GainProps {
  gain: Gain;
  sender: Address;
}

/** Shows a receiver's name, or else the address, below what they get. Burnt tokens have none: there it says that they are burnt. */
function Receiver({ gain, sender, isBurnt }: GainProps & { isBurnt: boolean }) {
  // A gain may carry coins, a token and extra currencies at once. Each present one gets a line of
  // its own above the receiver.
  const { target, coins, token, extraCurrency, meantFor } = gain;
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  const { name } = useTarget(target);
  const isSpam = useIsSpamRecipient(target.address);
  const extras = useExtraCurrencyLines(extraCurrency, sender);
  // Keeps the bounceable flag of the target, known recipient or not. RecipientRow differs in this.
  const address = target.address.toString({ testOnly, bounceable: target.bounceable });
  const bold = [Typography.semiBold17_24, { color: theme.textPrimary }];
  // The firm style keeps the amount from shrinking. Beside a long item name, the name is cut and
  // the amount stays whole.
  const tokens = token ? (
    <Text style={[bold, styles.firm]}>
      -<TokenText token={token} />
    </Text>
  ) : null;
  // The coins line is left out only if there is a token and no coins. A token with 0 coins shows
  // the token alone, a token with 5 coins shows both, and a plain message with 0 coins still shows
  // its zero, so no card is without an amount.
  return (
    <View style={styles.lines}>
      {token?.isNft ? (
        // Above the receiver's address, the item's name would pass for the receiver's.
        <View style={styles.name}>
          {tokens}
          <Text numberOfLines={1} style={[Typography.regular15_20, styles.shrinks, { color: theme.textPrimary }]}>
            {token.name ?? ellipsiseAddress(token.wallet.toString({ testOnly }), { start: 4, end: 4 })}
          </Text>
        </View>
      ) : (
        tokens
      )}
      {token && !coins ? null : <Text style={bold}>-{coinsText(coins)}</Text>}
      {extras.map(({ id, text }) => (
        <Text key={id} style={bold}>
          -{text}
        </Text>
      ))}
      <View style={styles.name}>
        <Text numberOfLines={1} style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>
          {isBurnt ? t('known.burn') : (name ?? shortened(address))}
        </Text>
        {isSpam ? <SpamLabel /> : null}
      </View>
      <MemoLine {...gain} />
      {meantFor ? <MeantFor address={meantFor} form={shortened} /> : null}
    </View>
  );
}

/**
 * Lists the gains first and then what belongs to the message as a whole: its gas, a contract call,
 * the purpose and the comment. Each of these rows is dropped when there is nothing to say.
 */
function Details({ message, shares: { gains, gas }, sender }: MessageProps) {
  const network = useNetwork();
  const { op: claimed, comment } = operationOf(message, network);
  // The first gain stands for the whole message when the operation is checked below.
  const { target, token } = gains[0]!;
  // The operation read from the message is just a claim. The purpose row shows what useProvenOp
  // returns for it, and is absent if that is nothing.
  const op = useProvenOp(claimed, target.address.toString({ testOnly: network.isTestnet }), {
    isOutgoing: true,
    hasTokens: !!token,
  });
  return (
    <Divided>
      {gains.map((gain) => (
        <GainRows key={gain.target.address.toRawString()} gain={gain} sender={sender} />
      ))}
      {gas ? <FeeRow label={t('transfer.gasFee')} fee={gas} /> : null}
      {callsContract(message) ? <Row label={t('transfer.smartContract')} /> : null}
      {op ? <Row label={t('transfer.purpose')} value={operationText(op)} /> : null}
      {comment ? <CommentRow label={t('transfer.commentLabel')} text={comment} /> : null}
    </Divided>
  );
}

/**
 * Repeats the amounts of Receiver as labelled rows, under the same rule for coins beside a token.
 * Change that rule in both places, or the folded and the unfolded card will disagree.
 */
function GainRows({ gain: { target, coins, token, extraCurrency, meantFor }, sender }: GainProps) {
  const extras = useExtraCurrencyLines(extraCurrency, sender);
  const label = t('common.amount');
  return (
    <Divided>
      {token ? <Row label={label} value={<TokenText token={token} />} /> : null}
      {token?.isNft ? <NftRow nft={token} /> : null}
      {token && !coins ? null : <CoinsRow label={label} amount={coins} />}
      {extras.map(({ id, text }) => (
        <Row key={id} label={label} value={text} />
      ))}
      <View>
        <RecipientRow {...target} />
        {meantFor ? <MeantFor address={meantFor} /> : null}
        {target.active ? null : <NotActiveNote />}
      </View>
    </Divided>
  );
}

/** Whom one message of a batch is for. A press copies the address. */
export function RecipientRow({
  address,
  bounceable,
  jetton,
}: Pick<TransferTarget, 'address' | 'bounceable' | 'jetton'>) {
  // Takes just three fields of a target, so a caller needs no complete one.
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  const { known, name } = useRecipient(address);
  const isSpam = useIsSpamRecipient(address);
  // A known recipient is shown in the bounceable form even if the order uses the other. A press
  // still copies the address with the flag of the order.
  const shown = address.toString({ testOnly, bounceable: !!known || bounceable });
  return (
    <CopiesAddress address={address.toString({ testOnly, bounceable })}>
      <Row label={t('common.to')} value={shortened(shown)} detail={jetton ? <OwnContract jetton={jetton} /> : null}>
        {name ? (
          <View style={styles.name}>
            <Text numberOfLines={1} style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>
              {name}
            </Text>
            {known ? <VerifiedIcon size={16} /> : null}
          </View>
        ) : null}
        {isSpam ? <SpamLabel /> : null}
      </Row>
    </CopiesAddress>
  );
}

/**
 * Names shrink inside a row of limited width, so a long one is cut and the icon or spam label next
 * to it stays visible.
 */
const styles = StyleSheet.create({
  title: { flexShrink: 1, gap: 2 },
  receivers: { gap: 10 },
  lines: { gap: 2 },
  name: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 4 },
  shrinks: { flexShrink: 1 },
  firm: { flexShrink: 0 },
});
