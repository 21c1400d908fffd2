/*
 * Shows the Ledger account in use: a skeleton until there is an account, then its wallet with the
 * list of blocks below. The same skeleton is the fallback while something inside suspends, so both
 * waits look alike.
 */
import { Suspense } from 'react';
import { fragment } from '@/navigation/fragment';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { WalletComponent } from '../home/components/WalletComponent';
import { WalletSkeleton } from '../home/components/WalletSkeleton';
import { BlockList } from '../products/components/BlockList';
import { ledgerBlocks } from './components/ledgerBlocks';
import { useLedgerTransport } from './data/useLedgerTransport';
import { useScreenAccount } from './data/useScreenAccount';

/** The first tab: the hardware wallet's account in use. */
export const LedgerHomeFragment = fragment(LedgerHome);

function LedgerHome() {
  const account = useScreenAccount();
  const { ledgerName } = useLedgerTransport();
  useStatusBarOnFocus('light');

  // This return has to stay below the hooks, which must run in the same order at each render.
  if (!account) return <WalletSkeleton />;
  const { address, publicKey } = account;
  return (
    <Suspense fallback={<WalletSkeleton />}>
      <WalletComponent address={address} publicKey={publicKey} ledgerName={ledgerName}>
        <BlockList blocks={ledgerBlocks} props={{ address, owner: address, pubKey: publicKey, isLedger: true }} />
      </WalletComponent>
    </Suspense>
  );
}
