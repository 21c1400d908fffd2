/*
 * Draws the entries of `blocks` one under another for the selected account, leaving out those
 * meant for the other mode. Each block stands in an error boundary of its own, so one that throws
 * while drawing gives way to a `BlockFailure` with a retry, and its neighbours stay on the screen.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WalletAccount } from '@/core/appState/appState';
import { ErrorBoundary } from '@/core/lifecycle/ErrorBoundary';
import { AppMode, useAppMode } from '@/core/preferences/appMode';
import { BlockFailure } from './BlockFailure';
import { blocks } from './blocks';

interface ProductsComponentProps {
  selected: Pick<WalletAccount, 'address' | 'publicKey'> & { solanaAddress: string };
}

/** What the wallet has and what waits for its user, below home's card. */
export const ProductsComponent = memo(function Products({ selected }: ProductsComponentProps) {
  const { address, publicKey, solanaAddress } = selected;
  const [isWallet] = useAppMode(address);
  // In cards mode just the two pending blocks are left, since the other entries name
  // `AppMode.Wallet`.
  const current = isWallet ? AppMode.Wallet : AppMode.Cards;
  return (
    <View style={styles.list}>
      {blocks
        .filter(({ mode }) => !mode || mode === current)
        .map(({ id, component: Block }) => (
          <ErrorBoundary key={id} place={`home:${id}`} fallback={(_error, retry) => <BlockFailure retry={retry} />}>
            <Block address={address} owner={address} pubKey={publicKey} solanaAddress={solanaAddress} />
          </ErrorBoundary>
        ))}
    </View>
  );
});

const styles = StyleSheet.create({
  list: { gap: 24, paddingTop: 24 },
});
