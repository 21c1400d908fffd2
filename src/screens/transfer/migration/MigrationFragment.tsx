import { useState } from 'react';
import { getCurrentAddress } from '@/core/appState/appState';
import { systemFragment } from '@/navigation/fragment';
import { MigrationIntro } from './components/MigrationIntro';
import { MigrationProgress } from './components/MigrationProgress';

/** Moves the coins that lie on older wallet contracts of the account's key to its current one. */
export const MigrationFragment = systemFragment(MigrationScreen);

function MigrationScreen() {
  const [account] = useState(getCurrentAddress);
  const [isStarted, setStarted] = useState(false);
  return isStarted ? <MigrationProgress account={account} /> : <MigrationIntro onStart={() => setStarted(true)} />;
}
