/*
 * Confirms a payment of SOL or of one token. The order is built into a transaction as soon as the
 * screen shows it, which yields the fee, the rent of a new token account, or a refusal that says
 * why it can't be paid. The button follows from these: it looks again after a refusal, waits while
 * the fee is unknown, and otherwise signs and sends through the confirmation. Rent that was shown
 * goes along to the signer as the rent agreed to.
 */
import { StyleSheet, View } from 'react-native';
import { trackMaestraSent } from '@/core/analytics/marketing';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { sumOf } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import type { SolanaOrder } from '@/solana/order';
import { useNuvelaProfile } from '@/sync/card/useNuvelaProfile';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { isSolanaImitation, useTokenSymbol } from '@/sync/solana/tokenDisplay';
import { formatUnits } from '@/ton/coins';
import { AddressInputAvatar } from '@/ui/addresses/AddressInputAvatar';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { unitsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard } from '@/ui/transfer/HeadCard';
import { CopiesAddress } from '@/ui/transfer/parties';
import { CommentRow, Rows } from '@/ui/transfer/rows';
import { useReading } from '@/ui/transfer/useReading';
import type { Opening, SolanaConfirmation } from '../data/confirmation';
import { signAndSendSolanaOrder } from '../data/signAndSend';
import { solanaErrorText } from '../data/solanaErrors';
import { useSolanaTransactionFees } from '../data/useSolanaTransactionFees';
import { useSolanaTransactionFromOrder } from '../data/useSolanaTransactionFromOrder';
import { ConfirmationBody } from './ConfirmationBody';
import { SolanaTransactionAppHeader } from './SolanaTransactionAppHeader';

interface TransferOrderProps extends Opening {
  order: SolanaOrder;
  confirmation: SolanaConfirmation;
  isSigned: boolean;
}

/**
 * A transfer of SOL or of a token. It can't be confirmed before its fee is there, nor, if somebody else asks for it, before its
 * amount has been in sight.
 */
export function TransferOrder({ order, account, network, confirmation, isSigned }: TransferOrderProps) {
  const { target, token, amount, comment, app } = order;
  const sender = solanaAddressFromPublicKey(account.publicKey);
  const symbol = useTokenSymbol(sender, token?.mint);
  // SOL has 9 decimals, so 500,000,000 lamports are shown as 0.5. Amounts stay in whole units
  // until they become text.
  const decimals = token?.decimals ?? 9;
  const quillonID = useNuvelaProfile(account.address)?.userId;
  const { data: built, error: refusal, refetch } = useSolanaTransactionFromOrder(order, sender, network);
  // Both parts have to be there before the button confirms. A fee of 5,000 lamports and a rent of
  // 2,039,280 make 2,044,280; where no account has to be made, the rent is 0 and the fee stands
  // alone.
  const fee = sumOf([useSolanaTransactionFees(built?.transaction), built?.accountCost]);

  const isImpostor = useIsImpostor()(target);
  // Only an order that comes with an `app` has to be read to its amount first; one without it can
  // be confirmed without scrolling.
  const reading = useReading(!!app);

  const confirm = () => {
    // What is signed carries the symbol and the impostor mark that were on the screen. A null
    // token stays null, which means SOL.
    const shown = { ...order, token: token && { ...token, symbol }, isImpostor };
    const sent = { amount: formatUnits(amount, decimals), currency: symbol, walletID: sender, quillonID };
    // `agreedRent` is the rent that is part of the fee on screen. The second function gets the
    // signature of a payment that was sent, and reports nothing on testnet.
    return confirmation.confirm(
      (signer) => signAndSendSolanaOrder(shown, { ...signer, agreedRent: built?.accountCost }),
      (transactionID) => network.isTestnet || trackMaestraSent({ ...sent, transactionID }),
    );
  };

  /** Tells why the order can't succeed. If it can by now, its fee is there to be read. */
  const lookAgain = async () => {
    // `refetch` hands back the error instead of throwing it. Nothing is signed here: once the
    // refusal is gone, the next press is the one that confirms.
    const { error } = await refetch();
    if (error) confirmation.fail(error);
  };

  // The refusal is tested before the fee. An order that can't be built may never get a fee, and
  // the button would wait for ever instead of offering another look.
  return (
    <ConfirmationBody
      sender={sender}
      fee={fee}
      refusal={refusal && solanaErrorText(refusal)}
      onConfirm={refusal ? lookAgain : fee === undefined ? undefined : confirm}
      isSigned={isSigned}
      reading={reading}
    >
      {app ? <SolanaTransactionAppHeader app={app} /> : null}
      <View onLayout={reading.onLastLayout} style={styles.cards}>
        <Recipient
          target={target}
          amount={unitsText(amount, { symbol, decimals })}
          isScam={isSolanaImitation(token?.mint, symbol)}
          isImpostor={isImpostor}
        />
        <Rows>
          <CommentRow label={t('common.from')} text={ellipsiseAddress(sender, { end: 4 })} />
          <CopiesAddress address={target}>
            <CommentRow label={t('common.to')} text={target} />
          </CopiesAddress>
        </Rows>
      </View>
      {comment ? (
        <Rows>
          <CommentRow label={t('common.message')} text={comment} />
        </Rows>
      ) : null}
    </ConfirmationBody>
  );
}

interface RecipientProps {
  target: string;
  amount: string;
  isScam: boolean;
  isImpostor: boolean;
}

/**
 * The amount arrives as finished text. `isScam` marks that amount, for a token that imitates
 * another, while `isImpostor` marks the recipient's avatar.
 */
function Recipient({ target, amount, isScam, isImpostor }: RecipientProps) {
  const theme = useTheme();
  // Only the address is there to tell a known service by. Without a match the avatar falls back to
  // the colour of the address.
  const service = useForcedAvatarType({ address: target, contractInfo: null });
  return (
    <HeadCard
      level={1}
      avatar={
        <AddressInputAvatar
          size={HEAD_AVATAR_SIZE}
          theme={theme}
          friendly={target}
          avatarColor={avatarColor(target)}
          forceAvatar={service ?? undefined}
          disableFade
          isSpam={isImpostor}
        />
      }
      title={t('common.send')}
      subtitle={
        <SolanaWalletAddress
          address={target}
          ellipsize={{ start: 4, end: 4 }}
          textStyle={[Typography.regular17_24, { color: theme.textSecondary }]}
          disableContextMenu
          copyOnPress
          copyToastProps={{ marginBottom: 70 }}
        />
      }
    >
      <HeadAmount isScam={isScam}>{amount}</HeadAmount>
    </HeadCard>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 16 },
});
