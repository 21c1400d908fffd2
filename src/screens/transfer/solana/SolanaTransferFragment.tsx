/*
 * Shows a request to sign on Solana and ties it to one confirmation for as long as the screen is
 * mounted. The params pass through `paramsToTransfer`, and what comes back picks the body:
 * `TransferOrder` for an order, `TransferInstructions` for a built transaction, a skeleton until
 * then. Both bodies get the same account, network and confirmation, so what is shown and what is
 * signed belong together.
 */
import { useEffect, useState } from 'react';
import { getCurrentAddress } from '@/core/appState/appState';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { AuthParams } from '@/security/keys/keysAuth';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { TransferSkeleton } from '@/ui/transfer/TransferSkeleton';
import { useSigningKeys } from '../data/useSigningKeys';
import { TransferInstructions } from './components/TransferInstructions';
import { TransferOrder } from './components/TransferOrder';
import { createSolanaConfirmation } from './data/confirmation';
import { paramsToTransfer, type SolanaTransfer } from './data/paramsToTransfer';
import { SendSolanaTransactionError } from './data/solanaErrors';

/** Where everything that a wallet signs on Solana is seen and confirmed, whoever asks for it. */
export const SolanaTransferFragment = fragment(SolanaTransferScreen);

const unreadable = () => new SendSolanaTransactionError(t('transfer.solana.error.unreadable'));

function SolanaTransferScreen() {
  const navigation = useTypedNavigation();
  const params = useParams<'SolanaTransfer'>();
  const network = useNetwork();
  const { authenticate: askForKeys, isSigning: isSigned } = useSigningKeys();

  // The initialiser keeps its first result, so a wallet or network that changes while the screen
  // is open can't change who signs.
  const [{ request, opening, confirmation }] = useState(() => {
    const opening = { account: getCurrentAddress(), network };
    const goBack = () => closeWhenOnTop(navigation.base);
    // After an order the whole stack is popped; after other requests only this screen closes, as
    // `goBack` does.
    const leave = params.type === 'order' ? () => closeWhenOnTop(navigation.base, navigation.popToTop) : goBack;
    const authenticate = (prompt: AuthParams) => askForKeys({ ...prompt, backgroundColor: 'surfaceOnBg' });
    const confirmation = createSolanaConfirmation(params, opening, { authenticate, leave, goBack });
    return { request: params, opening, confirmation };
  });
  useEffect(() => confirmation.close, [confirmation]);

  const [transfer, setTransfer] = useState<SolanaTransfer | null>(request.type === 'order' ? request : null);
  // An order is drawn at once and replaced by what has been read. An empty result counts as
  // unreadable, and a rejection goes to the same alert.
  useEffect(() => {
    paramsToTransfer(request).then(
      (read) => (read ? setTransfer(read) : confirmation.fail(unreadable())),
      confirmation.fail,
    );
  }, [request, confirmation]);

  return (
    <>
      <SheetHeader onBackPressed={navigation.goBack} onClosePressed={() => navigation.navigateAndReplaceHome()} />
      {!transfer ? (
        <TransferSkeleton />
      ) : transfer.type === 'order' ? (
        <TransferOrder {...opening} order={transfer.order} {...{ confirmation, isSigned }} />
      ) : (
        <TransferInstructions {...opening} {...{ transfer, confirmation, isSigned }} />
      )}
    </>
  );
}
