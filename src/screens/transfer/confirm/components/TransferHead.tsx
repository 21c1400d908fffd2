import { StyleSheet, Text } from 'react-native';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import type { OperationText } from '@/sync/transfers/resolveOperation';
import { type Address, parseAddress } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import type { TokenAmount } from '@/ui/format/amountTexts';
import { coinsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { TokenText, useExtraCurrencyLines } from '@/ui/transfer/amounts';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard, HeadWorth } from '@/ui/transfer/HeadCard';
import { useRecipient } from '@/ui/transfer/parties';
import type { TransferTarget } from '../data/loadedTransfer';

interface TransferHeadProps {
  sender: Address;
  target: TransferTarget;
  /** The target's address in the form to show. */
  shown: string;
  op?: OperationText;
  /** Nanotons that others get, beside a token too. */
  amount: bigint;
  token?: TokenAmount | null;
  extraCurrency?: ExtraCurrency;
}

/** Who gets how much. */
export function TransferHead({ sender, target, shown, op, amount, token, extraCurrency }: TransferHeadProps) {
  const theme = useTheme();
  const knownWallets = useKnownWallets(useNetwork().isTestnet);
  const { friendly, contact, name: knownName, isSpam } = useRecipient(target.address);
  const [own] = useWalletSettings(target.address);
  const isLedger = useLedgerTransport().wallets.some(({ address }) => parseAddress(address)?.equals(target.address));
  const service = useForcedAvatarType({ address: friendly, nuvelaOp: op?.res });
  const extras = useExtraCurrencyLines(extraCurrency, sender);
  const name = own.name || (isLedger ? t('hardwareWallet.ledger') : (knownName ?? target.domain));

  return (
    <HeadCard
      avatar={
        service && !isSpam ? (
          <ForcedAvatar type={service.type} size={HEAD_AVATAR_SIZE} hideVerifIcon={!service.proven} />
        ) : (
          <Avatar
            id={friendly}
            address={friendly}
            size={HEAD_AVATAR_SIZE}
            theme={theme}
            hash={own.avatar}
            knownWallets={knownWallets}
            backgroundColor={avatarColor(friendly, own.color)}
            borderColor={theme.surfaceOnElevation}
            borderWidth={2}
            markContact={!!contact}
            isLedger={isLedger}
            spam={isSpam}
            showSpamBadge
          />
        )
      }
      title={t('common.send')}
      subtitle={
        <Text style={[Typography.regular17_24, styles.line, { color: theme.textSecondary }]}>
          {ellipsiseAddress(shown, { start: 4, end: 4 })}
          {name ? ` (${name})` : null}
        </Text>
      }
    >
      {token ? (
        <HeadAmount sign="-">
          <TokenText token={token} />
        </HeadAmount>
      ) : null}
      {token && !amount ? null : (
        <>
          <HeadAmount sign="-">{coinsText(amount)}</HeadAmount>
          <HeadWorth sign="-" amount={amount} />
        </>
      )}
      {extras.map(({ id, text }) => (
        <HeadAmount key={id} sign="-">
          {text}
        </HeadAmount>
      ))}
    </HeadCard>
  );
}

const styles = StyleSheet.create({
  line: { alignSelf: 'stretch', textAlign: 'center' },
});
