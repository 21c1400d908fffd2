/*
 * Shows one jetton transfer in full, from the route's parameters alone. Whether the jetton is
 * verified feeds both the choice of party and the spam check, and the party then feeds the title,
 * the avatar and the parameters for sending again. The direction, seen from the owner's address,
 * settles the title, the colour and whether a repeat is offered.
 */
import { View } from 'react-native';
import { abs } from '@/core/money/amounts';
import { fragment, useParams } from '@/navigation/fragment';
import { useVerifyJetton } from '@/sync/jettons/known';
import { useJetton } from '@/sync/jettons/useJetton';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { Address, parseAddress } from '@/ton/address';
import { unitsText } from '@/ui/format/amountTexts';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { HeadAmount, HeadCard } from '@/ui/transfer/HeadCard';
import { directionOf, partyOfJettonTransfer, useCounterparty, usePartyService } from '../data/counterparty';
import { jettonTransferToParams } from '../data/sendAgain';
import { idOfJettonTransfer } from '../data/shareLinks';
import { isJettonTxSPAM, parseForwardPayloadComment, useSpamCheckContext } from '../data/spam';
import { titleOfJettonTransfer } from '../data/titles';
import { CommentCard } from './components/cards';
import { FailedLine, NameLine, PreviewAvatar } from './components/head';
import { PreviewFrame } from './components/PreviewFrame';
import { PreviewParties } from './components/PreviewParties';
import { TxInfo } from './components/TxInfo';

/** All about one transfer in the history of a jetton. */
export const JettonTransactionPreviewFragment = fragment(JettonTransactionPreview);

function JettonTransactionPreview() {
  const theme = useTheme();
  const { transaction: transfer, owner, master, wallet } = useParams<'JettonTransaction'>();
  const own = Address.parse(owner);
  // May be absent. The verification below then runs without ticker and name, and the head shows a
  // placeholder instead of an amount, since the units can't be written without the jetton.
  const jetton = useJetton({ owner, master, wallet });
  const { isSCAM, verified: isVerified } = useVerifyJetton({ ticker: jetton?.symbol, name: jetton?.name, master });
  const party = useCounterparty(partyOfJettonTransfer(transfer, own, isVerified));
  // The context hook is called inside the argument, so this line has to run on each render. own
  // and isVerified come after the spread and so win over fields of the same name.
  const spam = isJettonTxSPAM(transfer, { ...useSpamCheckContext(), own, isVerified });
  const forced = usePartyService(party);
  const isOwnAccount = useOwnNuvelaAccounts().has(party.friendly);

  const kind = directionOf(transfer, own);
  // An address that parses to null is passed on as undefined.
  const asset = { master: parseAddress(master) ?? undefined, wallet: parseAddress(wallet) ?? undefined };
  // Only an outgoing transfer can be sent again; for others the frame gets null.
  const again = kind === 'out' ? jettonTransferToParams(transfer, party.shown, asset) : null;

  // An aborted transfer is tested before the jetton, so it shows the failure line even while the
  // jetton is absent. The amount is written without its sign: direction shows in the title, and in
  // green for incoming transfers that aren't spam.
  return (
    <PreviewFrame time={transfer.transaction_now} again={again}>
      <HeadCard
        avatar={<PreviewAvatar party={party} forced={forced} spam={spam} />}
        title={titleOfJettonTransfer(transfer, kind, isOwnAccount)}
        subtitle={party.name ? <NameLine party={party} /> : null}
      >
        {transfer.transaction_aborted ? (
          <FailedLine />
        ) : jetton ? (
          <HeadAmount color={kind === 'in' && !spam ? theme.accentGreen : undefined} isScam={isSCAM}>
            {unitsText(abs(transfer.amount), jetton, 9)}
          </HeadAmount>
        ) : (
          <View style={{ alignItems: 'center' }}>
            <UnreadAmount width={140} lineHeight={32} />
          </View>
        )}
      </HeadCard>
      <PreviewParties owner={own} party={party} kind={kind}>
        <TxInfo id={idOfJettonTransfer(transfer)} owner={own} />
      </PreviewParties>
      <CommentCard comment={parseForwardPayloadComment(transfer.forward_payload)} spam={spam} />
    </PreviewFrame>
  );
}
