import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WalletAccount } from '@/core/appState/appState';
import { AppMode, useAppMode } from '@/core/preferences/appMode';
import { blocks } from './blocks';

interface ProductsComponentProps {
  selected: Pick<WalletAccount, 'address' | 'publicKey'> & { solanaAddress: string };
}

/** What the wallet has and what waits for its user, below home's card. */
export const ProductsComponent = memo(function Products({ selected }: ProductsComponentProps) {
  const { address, publicKey, solanaAddress } = selected;
  const [isWallet] = useAppMode(address);
  const current = isWallet ? AppMode.Wallet : AppMode.Cards;
  return (
    <View style={styles.list}>
      {blocks
        .filter(({ mode }) => !mode || mode === current)
        .map(({ id, component: Block }) => (
          <Block key={id} address={address} owner={address} pubKey={publicKey} solanaAddress={solanaAddress} />
        ))}
    </View>
  );
});

const styles = StyleSheet.create({
  list: { gap: 24, paddingTop: 24 },
});
