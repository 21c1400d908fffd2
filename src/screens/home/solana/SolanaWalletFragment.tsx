/*
 * Shows a wallet's SOL balance and its worth above the transaction history. The owner from the
 * route is checked first, and only then does the inner component mount and read the account. The
 * whole screen is a skeleton until the balance arrives.
 */
import { fragment, useParams } from '@/navigation/fragment';
import type { SolanaWalletParams } from '@/navigation/params/solana';
import { usePrice } from '@/sync/prices/prices';
import { useSolanaAccount } from '@/sync/solana/useSolanaAccount';
import { AmountLine } from '@/ui/assets/AmountLine';
import { WImage } from '@/ui/components/WImage';
import { coins } from '@/ui/logos/coins';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SolanaTransactions } from '../../history/solana/components/SolanaTransactions';
import { AssetFrame } from '../components/AssetFrame';
import { AssetSkeleton } from '../components/AssetSkeleton';
import { Summary, UnitPrice, Worth } from './components/summary';
import { useLeaveUnlessAddresses } from './data/useLeaveUnlessAddresses';

/** A wallet's SOL. */
export const SolanaWalletFragment = fragment(SolanaWalletScreen);

function SolanaWalletScreen() {
  const { owner } = useParams<'SolanaWallet'>();
  return useLeaveUnlessAddresses([owner]) ? <SolanaWallet owner={owner} /> : null;
}

function SolanaWallet({ owner }: SolanaWalletParams) {
  const theme = useTheme();
  // The third entry of the prices is SOL's; the first two aren't needed here.
  const [, , sol] = usePrice();
  const balance = useSolanaAccount(owner)?.balance;
  // Compares with undefined on purpose: an empty wallet has 0n, which is falsy but must show as
  // zero.
  if (balance === undefined) return <AssetSkeleton />;

  // Without an asset, Summary stands for SOL itself. The balance goes to Worth unconverted because
  // SOL has nine decimals: 1500000000 is 1.5 SOL.
  const summary = (
    <Summary owner={owner} icon={<WImage requireSource={coins.sol} width={72} height={72} borderRadius={36} />}>
      <AmountLine value={balance} precision={4} symbol="SOL" theme={theme} style={Typography.semiBold32_38} />
      <Worth amount={balance} usd={sol.price.usd} />
    </Summary>
  );
  return (
    <AssetFrame symbol="SOL" price={<UnitPrice usd={sol.price.usd} />}>
      <SolanaTransactions owner={owner} header={summary} />
    </AssetFrame>
  );
}
