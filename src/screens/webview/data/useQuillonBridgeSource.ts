import { useState } from 'react';
import type { WalletAccount } from '@/core/appState/appState';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { isIos } from '@/platform/os';
import { toBase64 } from '@/ton/bytes';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { quillonBridgeSource } from './interfaces/requestInterfaces';

/** The script that gives a page "quillon-bridge" for a wallet. Like the page's address, it keeps the settings of the opening. */
export function useQuillonBridgeSource({ address, publicKey }: WalletAccount): string {
  const { isTestnet } = useNetwork();
  const [bounceable] = useBounceableWalletFormat();
  const source = quillonBridgeSource({
    platform: isIos ? 'ios' : 'android',
    wallet: { address: address.toString({ testOnly: isTestnet, bounceable }), publicKey: toBase64(publicKey) },
    version: 1,
    network: isTestnet ? 'testnet' : 'mainnet',
    theme: useTheme().style,
  });
  return useState(source)[0];
}
