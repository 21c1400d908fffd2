/*
 * Shows the home tab for a hardware wallet, with its blocks inside the common wallet frame. Until
 * there is an account, and while anything inside suspends, the same skeleton stands in, so the
 * change from one wait to the other isn't seen.
 */
import { Suspense } from 'react';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { fragment } from '@/navigation/fragment';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { BlockList } from './components/BlockList';
import { ledgerBlocks } from './components/ledgerBlocks';
import { WalletComponent } from './components/WalletComponent';
import { WalletSkeleton } from './components/WalletSkeleton';

/** The first tab: the hardware wallet's account in use. */
export const LedgerHomeFragment = fragment(LedgerHome);

function LedgerHome() {
  const account = useAccountOfKind(true);
  const { ledgerName } = useLedgerTransport();
  useStatusBarOnFocus('light');

  // Comes after all the hooks, whose order must not depend on whether an account is there.
  if (!account) return <WalletSkeleton />;
  // The blocks get the one address twice, as `address` and as `owner`, since the account shown is
  // also the owner of what they list.
  const { address, publicKey } = account;
  return (
    <Suspense fallback={<WalletSkeleton />}>
      <WalletComponent address={address} publicKey={publicKey} ledgerName={ledgerName}>
        <BlockList blocks={ledgerBlocks} props={{ address, owner: address, pubKey: publicKey, isLedger: true }} />
      </WalletComponent>
    </Suspense>
  );
}
