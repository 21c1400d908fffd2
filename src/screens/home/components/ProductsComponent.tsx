import { memo } from 'react';
import type { WalletAccount } from '@/core/appState/appState';
import { BlockList } from './BlockList';
import { blocks } from './blocks';

interface ProductsComponentProps {
  selected: Pick<WalletAccount, 'address' | 'publicKey'> & { solanaAddress: string };
}

/** What the wallet has and what waits for its user, below home's card. */
export const ProductsComponent = memo(function Products({ selected }: ProductsComponentProps) {
  const { address, publicKey, solanaAddress } = selected;
  return <BlockList blocks={blocks} props={{ address, owner: address, pubKey: publicKey, solanaAddress }} />;
});
