/*
 * Offers steps that concern the wallet itself: a new address format, a newer wallet version,
 * receiving on Solana and an exchange. Each component checks its own conditions, if it has any,
 * and then gives `HomeStrip` a kind, a hide id and the tap's destination.
 */
import { useWalletVersion } from '@/core/appState/currentAddress';
import { useIsV5Added } from '@/core/appState/useIsV5Added';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useSolanaTokens } from '@/sync/solana/useSolanaTokens';
import { WalletVersions } from '@/ton/wallets/versions';
import { hideIds } from '../data/hideIds';
import { HomeStrip } from './HomeStrip';

export function AddressFormatUpdate() {
  const { navigate } = useTypedNavigation();
  const [isBounceable] = useBounceableWalletFormat();
  // The hook stands on the left of `||` so that it runs in every render; on the right it would be
  // skipped whenever the other condition held.
  if (useWalletVersion() === WalletVersions.v5R1 || !isBounceable) return null;
  return <HomeStrip kind="addressFormat" hideId={hideIds.addressFormat} onPress={() => navigate('NewAddressFormat')} />;
}

export function W5Banner() {
  const { navigate } = useTypedNavigation();
  // Also true when v5R1 is in the list of wallets while an older version is selected.
  const isAdded = useIsV5Added();
  if (useWalletVersion() === WalletVersions.v5R1 || isAdded) return null;
  return <HomeStrip kind="w5" hideId={hideIds.w5} onPress={() => navigate('W5Update')} />;
}

export function SolanaBanner({ solanaAddress: addr }: { solanaAddress: string }) {
  const { navigateSolanaReceive } = useTypedNavigation();
  // With no list or an empty one, the receive page opens with the address alone.
  const token = useSolanaTokens(addr)?.[0];
  const receive = () =>
    navigateSolanaReceive(
      token
        ? { addr, asset: { mint: token.address, content: { icon: token.logoURI ?? null, name: token.name } } }
        : { addr },
    );
  return <HomeStrip kind="solana" hideId={hideIds.solana(addr)} onPress={receive} />;
}

export function QuillonChangellyBanner() {
  const { navigateSwap } = useTypedNavigation();
  return <HomeStrip kind="exchange" hideId={hideIds.exchange} onPress={navigateSwap} />;
}
