/*
 * Draws an address given as a plain string through the shared address view, with the theme from
 * context and its own text styles. It passes no extra entries, so the menu offers copying alone.
 */
import { memo } from 'react';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { AddressView, type AddressViewProps } from './AddressView';

interface SolanaWalletAddressProps extends AddressViewProps {
  address: string;
}

export const SolanaWalletAddress = memo(function SolanaWalletAddress({ address, ...view }: SolanaWalletAddressProps) {
  return (
    <AddressView
      {...view}
      shown={address}
      theme={useTheme()}
      shortStyle={Typography.semiBold17_24}
      longStyle={Typography.regular17_24}
    />
  );
});
