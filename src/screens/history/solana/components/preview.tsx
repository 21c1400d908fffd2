import { solanaNetworkName, useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { shortenAddress } from '@/solana/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard } from '@/ui/transfer/HeadCard';
import { Rows } from '@/ui/transfer/rows';
import { CommentCard } from '../../preview/components/cards';
import { PreviewFrom, PreviewTo } from '../../preview/components/PreviewParties';
import { TransactionRow } from '../../preview/components/TxInfo';
import { SolanaAvatar } from './SolanaAvatar';

// What the previews of a settled and of a pending transfer share.

interface SolanaTxPreviewProps {
  title: string;
  /** With its symbol. */
  amount: string;
  amountColor?: string;
  /** Its token imitates a well-known one. */
  isScam?: boolean;
  spam?: boolean;
  kind: 'in' | 'out';
  from: string;
  to: string;
  /** The owner's own. */
  comment?: string | null;
  signature: string;
}

/** The cards of one transfer. The other party's address is shown whole, since its ends prove nothing. */
export function SolanaTxPreview(props: SolanaTxPreviewProps) {
  const { title, amount, amountColor, isScam, spam, kind, from, to, comment, signature } = props;
  const theme = useTheme();
  const isIncoming = kind === 'in';
  const party = (address: string, isOwn: boolean) => ({
    address,
    shown: isOwn ? ellipsiseAddress(address, { start: 10, end: 4 }) : address,
  });
  const avatar = (
    <SolanaAvatar
      address={isIncoming ? from : to}
      size={HEAD_AVATAR_SIZE}
      borderWidth={2.5}
      borderColor={theme.surfaceOnElevation}
      spam={spam}
      showSpamBadge
    />
  );
  return (
    <>
      <HeadCard avatar={avatar} title={title}>
        <HeadAmount color={amountColor} isScam={isScam}>
          {amount}
        </HeadAmount>
      </HeadCard>
      <Rows>
        <PreviewFrom from={party(from, !isIncoming)} />
        <PreviewTo to={party(to, isIncoming)} />
        <SolanaTxInfo signature={signature} />
      </Rows>
      <CommentCard comment={comment} spam={false} />
    </>
  );
}

/** A signature, which leads to the explorer's page. */
export function SolanaTxInfo({ signature }: { signature: string }) {
  const cluster = solanaNetworkName(useNetwork());
  const link = `${settings.SOLANA_EXPLORER_URL}/tx/${encodeURIComponent(signature)}?cluster=${cluster}`;
  return (
    <TransactionRow
      short={shortenAddress(signature)}
      message={signature}
      explorer={{ text: t('txActions.viewInExplorer'), link }}
      link={link}
    />
  );
}
