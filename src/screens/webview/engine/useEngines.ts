/*
 * Gives a web screen its engine and keeps that same engine for as long as the screen is mounted.
 * Both hooks differ only in the factory they pass on.
 */
import { useState } from 'react';
import { currentOwner } from '@/navigation/links/linkContext';
import type { OrderApp } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { createInjectEngine, createQuillonBridgeEngine, type EngineHost } from './engines';
import type { InjectEngine } from './InjectEngine';

export const useInjectEngine = (domain: string, title: string, isTestnet: boolean, url: string): InjectEngine =>
  useEngine(createInjectEngine, { domain, title, url }, isTestnet);

export const useQuillonBridgeEngine = (domain: string, title: string, isTestnet: boolean, url: string): InjectEngine =>
  useEngine(createQuillonBridgeEngine, { domain, title, url }, isTestnet);

/** Made once, with the values and the wallet of the first drawing. */
function useEngine(create: (host: EngineHost) => InjectEngine, app: OrderApp, isTestnet: boolean): InjectEngine {
  const navigation = useTypedNavigation();
  const [engine] = useState(() => {
    const wallet = currentOwner(false);
    // Reads the owner anew at each call and compares it with the one captured above. If there was
    // no wallet at the start, the answer stays false, even when one is selected later.
    const isWalletSelected = () => !!wallet && !!currentOwner(false)?.equals(wallet);
    return create({ app, isTestnet, navigation, isWalletSelected });
  });
  return engine;
}
