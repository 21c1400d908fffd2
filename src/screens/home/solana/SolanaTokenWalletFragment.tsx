/*
 * Shows one Solana token of a wallet: balance, worth, buttons and facts as the header of its
 * transaction history, inside a frame with name, price and marks. The route's owner and mint pass
 * through useLeaveUnlessAddresses before the inner component mounts, so the hooks that read the
 * holding don't run for params that were turned down. The holding, its decimals and the price come
 * from separate hooks, and each may be missing for a while without blocking the rest.
 */
import { StyleSheet, Text, View } from 'react-native';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { fragment, useParams } from '@/navigation/fragment';
import type { SolanaTokenWalletParams } from '@/navigation/params/solana';
import { knownSolanaTokens, usdyMintAddress } from '@/sync/jettons/solanaTokens';
import { usePrice } from '@/sync/prices/prices';
import { dollarsFor, withNineDecimals } from '@/sync/solana/dollarsFor';
import { isSolanaImitation, useTokenDecimals } from '@/sync/solana/tokenDisplay';
import { type SolanaTokenBalance, useSolanaToken } from '@/sync/solana/useSolanaTokens';
import { AmountLine } from '@/ui/assets/AmountLine';
import { ChainIcon } from '@/ui/assets/ChainIcon';
import { WImage } from '@/ui/components/WImage';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SolanaTransactions } from '../../history/solana/components/SolanaTransactions';
import { AssetFrame } from '../components/AssetFrame';
import { SolanaTokenInfoView } from './components/SolanaTokenInfoView';
import { Summary, UnitPrice, Worth } from './components/summary';
import { USDYRateAnimation } from './components/USDYRateAnimation';
import { useLeaveUnlessAddresses } from './data/useLeaveUnlessAddresses';

/** What a wallet holds of one Solana token. */
export const SolanaTokenWalletFragment = fragment(SolanaTokenWalletScreen);

function SolanaTokenWalletScreen() {
  const { owner, mint } = useParams<'SolanaTokenWallet'>();
  return useLeaveUnlessAddresses([owner, mint]) ? <SolanaTokenWallet owner={owner} mint={mint} /> : null;
}

function SolanaTokenWallet({ owner, mint }: SolanaTokenWalletParams) {
  const holding = useSolanaToken(owner, mint);
  const usd = dollarsFor(mint, usePrice());
  // Until the holding is read the name is empty and the icon null, so the frame has to cope with
  // an empty symbol. The mint is known from the start.
  const asset = { mint, content: { icon: holding?.logoURI ?? null, name: holding?.symbol ?? '' } };
  // Without a holding the header is undefined, yet the history below is rendered all the same and
  // doesn't wait for the balance.
  const summary = holding ? (
    <>
      <Summary owner={owner} asset={asset} icon={<TokenIcon picture={holding.logoURI} />}>
        <Balance owner={owner} holding={holding} usd={usd} />
      </Summary>
      <SolanaTokenInfoView mint={mint} />
    </>
  ) : undefined;
  return (
    <AssetFrame
      symbol={asset.content.name}
      isVerified={knownSolanaTokens.has(mint)}
      isScam={isSolanaImitation(mint, asset.content.name)}
      price={<UnitPrice usd={usd} />}
    >
      <SolanaTransactions owner={owner} asset={asset} header={summary} />
    </AssetFrame>
  );
}

/**
 * The picture is a circle, as its radius is half of its 72. The chain's badge sits on its lower
 * right corner, with a rim in the background's color to set it apart.
 */
function TokenIcon({ picture }: { picture?: string | null }) {
  const theme = useTheme();
  return (
    <View>
      <WImage src={picture} width={72} height={72} borderRadius={36} />
      <View style={[styles.badge, { backgroundColor: theme.backgroundPrimary }]}>
        <ChainIcon blockchain="solana" size={26} />
      </View>
    </View>
  );
}

function Balance({ owner, holding, usd }: { owner: string; holding: SolanaTokenBalance; usd: number }) {
  const theme = useTheme();
  const { address, symbol } = holding;
  const decimals = useTokenDecimals(address);
  // The raw amount means nothing without decimals: 1500000 is 1.5 with six of them but 0.0015 with
  // nine. The placeholder has the line height of the real amount, so the layout doesn't jump.
  if (decimals === undefined) return <UnreadAmount lineHeight={Typography.semiBold32_38.lineHeight} />;
  // The holding's amount counts the token's smallest units and must be whole, since BigInt()
  // throws on a fraction.
  const amount = { value: BigInt(holding.amount), decimals, precision: 4 };
  // USDY turns the usual order round: the growing dollar value is the large line and the token
  // balance the small one. Turning the amount into a Number may round it, which touches only the
  // dollar line; the balance keeps the bigint.
  if (address === usdyMintAddress) {
    return (
      <>
        <USDYRateAnimation
          owner={owner}
          amount={Number(fromBnWithDecimals(amount.value, decimals))}
          currentPrice={usd}
        />
        <Text style={[Typography.regular15_20, { color: theme.accentGreen }]}>
          <ValueComponent {...amount} suffix={` ${symbol}`} />
        </Text>
      </>
    );
  }
  // Worth expects nine decimals whatever the token has, so 1500000 with six decimals has to arrive
  // as 1500000000.
  return (
    <>
      <AmountLine {...amount} symbol={symbol} theme={theme} style={Typography.semiBold32_38} />
      <Worth amount={withNineDecimals(amount.value, decimals)} usd={usd} />
    </>
  );
}

/**
 * The badge's radius is half its width: an icon of 26 and a padding of 2 on both sides make 30.
 */
const styles = StyleSheet.create({
  badge: { position: 'absolute', right: -2, bottom: -2, padding: 2, borderRadius: 15 },
});
