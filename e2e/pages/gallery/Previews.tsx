/*
 * Renders parts of the history preview in states that are hard to reach by hand: overlong amounts,
 * card limits that are partly or wholly unset, a partly failed batch and an unknown fee. The data
 * is made once, when the module loads, and part of it goes into the shared query cache instead of
 * into props.
 */
import { BatchAmounts } from '@/screens/history/preview/components/BatchAmounts';
import { FeeCard } from '@/screens/history/preview/components/cards';
import { PreviewAvatar } from '@/screens/history/preview/components/head';
import { PreviewMessages } from '@/screens/history/preview/components/PreviewMessages';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { prepareMessages } from '@/sync/history/prepareMessages';
import { madeUpCardAccount } from '@/testing/madeUpCardAccount';
import { jettonWallet, madeUpContext, madeUpTransaction, transferOf } from '@/testing/madeUpHistory';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { HeadAmount, HeadCard } from '@/ui/transfer/HeadCard';
import { NuvelaOpView } from '@/ui/transfer/NuvelaOpView';
import { Sample } from './Sample';

/**
 * The literal type is kept by as const, so the object fits the op prop. The samples spread it and
 * set single limits to null.
 */
const limits = { type: 'limitsChange', onetime: '0.001', daily: '0.25', monthly: '5' } as const;
/**
 * The order matters: the first message is a default one and the second carries the jetton transfer
 * of 1_500_000n, which failed={[1]} below points at by its zero-based index.
 */
const batch = prepareMessages(
  madeUpTransaction({ sent: [{}, { party: jettonWallet, body: transferOf(1_500_000n) }] }).outMessages,
  madeUpContext(),
);
const long = '123 456 789 012.123456789 REZA';
const imitation = '1 000 000 USDT';

const account = (address: string, ticker: string, decimals: number) =>
  madeUpCardAccount({ address, cryptoCurrency: { ticker, decimals } });
// Runs on import, so the accounts are cached before Previews first renders. The views get no more
// than the strings coins and dollars, which have to match the addresses given here.
queryClient.setQueryData(queries.nuvela('gallery').cards('public'), {
  accounts: [account('coins', 'TON', 9), account('dollars', 'USDT', 6)],
});

export function Previews() {
  // The padding makes up for the negative margin: the background reaches 16 further on both sides
  // while the content stays in line with the other samples.
  const sheet = { backgroundColor: useTheme().elevation, marginHorizontal: -16, padding: 16 };
  return (
    <>
      <Sample name="A service, with amounts that are too long" style={sheet}>
        <HeadCard avatar={<PreviewAvatar party={null} forced={{ type: 'nuvela', proven: true }} />} title="Sent">
          <HeadAmount sign="-">{long}</HeadAmount>
          <HeadAmount isScam>{imitation}</HeadAmount>
        </HeadCard>
      </Sample>
      <Sample name="Card account: top-up, limits, limits of a token card, none" style={sheet}>
        <NuvelaOpView op={{ type: 'topUp', amount: '12.5' }} account="coins" />
        <NuvelaOpView op={limits} account="coins" />
        <NuvelaOpView op={{ ...limits, daily: null }} account="dollars" />
        <NuvelaOpView op={{ ...limits, onetime: null, daily: null, monthly: null }} account="coins" />
      </Sample>
      <Sample name="A batch whose tokens came back; a fee that isn't known" style={sheet}>
        <HeadCard avatar={null} title="Sent">
          <BatchAmounts messages={batch} failed={[1]} />
        </HeadCard>
        <PreviewMessages outMessages={batch} />
        <FeeCard fee={null} />
      </Sample>
    </>
  );
}
