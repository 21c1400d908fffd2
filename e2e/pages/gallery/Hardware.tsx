/*
 * Draws the pieces of the hardware-wallet connection flow from fixed data, with no device
 * involved: a device row, the permissions view, hints, accounts and progress rings. Selecting the
 * device starts a promise that takes a while, whereas selecting an account does nothing.
 */
import { AccountButton } from '@/screens/ledger/connect/components/AccountButton';
import { BleDevice } from '@/screens/ledger/connect/components/BleDevice';
import { LedgerAccountsList } from '@/screens/ledger/connect/components/LedgerAccountsList';
import { LedgerHint } from '@/screens/ledger/connect/components/LedgerHint';
import { PermissionsView } from '@/screens/ledger/connect/components/PermissionsView';
import { CircularProgress } from '@/ui/components/CircularProgress';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';
import { walletAddress } from './useOneWallet';

const addr = { address: `${walletAddress}`, publicKey: new Uint8Array(32) };
/**
 * The position matters as well as the value: the account at index 0 gets no loadingAcc, the one at
 * index 1 gets loadingAcc 1, its own index. The balances also serve as React keys, so they must
 * differ.
 */
const balances = [25_123_456_789n, 0n];
/**
 * Resolves with no value after 6 seconds, which leaves time to see the row while its onSelect is
 * pending.
 */
const takeLong = () => new Promise<void>((done) => setTimeout(done, 6000));

export function Hardware() {
  const theme = useTheme();
  // Common to the three rings, which then differ in progress and start: 30 from -1, 70 from 0, and
  // 100 from 0 with a second colour and loop.
  const ring = { duration: 1500, size: 48, width: 6, color: theme.accent, backgroundColor: theme.divider };
  return (
    <>
      <Sample name="A device">
        <BleDevice device={{ id: 'nano', name: 'Nano X 5A1C' }} onSelect={takeLong} />
      </Sample>
      <Sample name="Without permissions">
        <PermissionsView />
      </Sample>
      <Sample name="Hints">
        <LedgerHint state="active" />
        <LedgerHint state="locked-device" />
        <LedgerHint state="closed-app" />
      </Sample>
      <Sample name="Accounts, one of them on the device">
        {balances.map((balance, i) => (
          <AccountButton key={balance} acc={{ i, addr, balance }} loadingAcc={i ? 1 : undefined} onSelect={() => {}} />
        ))}
      </Sample>
      <Sample name="Accounts that are being read">
        <LedgerAccountsList accs={[]} onSelect={() => {}} />
      </Sample>
      <Sample name="Rings: still, filling, changing colour" row>
        <CircularProgress {...ring} progress={30} animateFromValue={-1} containerColor={theme.surfaceOnElevation} />
        <CircularProgress {...ring} progress={70} animateFromValue={0} />
        <CircularProgress {...ring} progress={100} animateFromValue={0} fullColor={theme.accentGreen} loop />
      </Sample>
    </>
  );
}
