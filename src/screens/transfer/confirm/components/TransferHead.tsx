import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from '@/i18n/t';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import type { OperationText } from '@/sync/transfers/resolveOperation';
import { type Address, parseAddress } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { PerfText } from '@/ui/components/PerfText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useLedgerTransport } from '../../../ledger/data/useLedgerTransport';
import { coinsText } from '../data/amountTexts';
import type { TokenAmount, TransferTarget } from '../data/loadedTransfer';
import { TokenText, useExtraCurrencyLines, useFiatText } from './amounts';
import { useRecipient } from './parties';

interface TransferHeadProps {
  sender: Address;
  target: TransferTarget;
  /** The target's address in the form to show. */
  shown: string;
  op?: OperationText;
  amount: bigint;
  token?: TokenAmount | null;
  extraCurrency?: ExtraCurrency;
}

const AVATAR = 68;

/** Who gets how much. */
export function TransferHead({ sender, target, shown, op, amount, token, extraCurrency }: TransferHeadProps) {
  const theme = useTheme();
  const knownWallets = useKnownWallets(useNetwork().isTestnet);
  const { friendly, contact, name: knownName, isSpam } = useRecipient(target.address);
  const [own] = useWalletSettings(target.address);
  const isLedger = useLedgerTransport().wallets.some(({ address }) => parseAddress(address)?.equals(target.address));
  const service = useForcedAvatarType({ address: friendly, nuvelaOp: op?.res });
  const extras = useExtraCurrencyLines(extraCurrency, sender);
  const fiat = useFiatText(amount);
  const name = own.name || (isLedger ? t('hardwareWallet.ledger') : (knownName ?? target.domain));

  return (
    <ItemGroup style={styles.group}>
      <View style={[styles.band, { backgroundColor: theme.divider }]} />
      {service && !isSpam ? (
        <ForcedAvatar type={service.type} size={AVATAR} hideVerifIcon={!service.proven} />
      ) : (
        <Avatar
          id={friendly}
          address={friendly}
          size={AVATAR}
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
      )}
      <Text role="heading" style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>
        {t('common.send')}
      </Text>
      <Text style={[Typography.regular17_24, styles.line, { color: theme.textSecondary }]}>
        {ellipsiseAddress(shown, { start: 4, end: 4 })}
        {name ? ` (${name})` : null}
      </Text>
      <View style={styles.amounts}>
        <AmountLine>{token ? <TokenText token={token} /> : coinsText(amount)}</AmountLine>
        {fiat && !token ? (
          <Text style={[Typography.regular17_24, styles.line, { color: theme.textSecondary }]}>-{fiat}</Text>
        ) : null}
        {extras.map(({ id, text }) => (
          <AmountLine key={id}>{text}</AmountLine>
        ))}
      </View>
    </ItemGroup>
  );
}

function AmountLine({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return (
    <PerfText
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.4}
      style={[Typography.semiBold27_32, styles.line, { color: theme.textPrimary }]}
    >
      -{children}
    </PerfText>
  );
}

const styles = StyleSheet.create({
  group: { alignItems: 'center', paddingHorizontal: 20 },
  band: { position: 'absolute', top: 0, left: 0, right: 0, height: 20 + AVATAR / 2 },
  title: { marginTop: 8 },
  line: { alignSelf: 'stretch', textAlign: 'center' },
  amounts: { alignSelf: 'stretch', marginTop: 12, gap: 2 },
});
