import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useVerifyJetton } from '@/sync/jettons/known';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { CopiesAddress } from '@/ui/transfer/parties';
import { CommentRow } from '@/ui/transfer/rows';
import type { LoadedToken, TransferTarget } from '../data/loadedTransfer';

/** Below the address of a contract of the user's own. A stranger's token lends it no name, which could be anybody's. */
export function OwnContract({ jetton }: { jetton: NonNullable<TransferTarget['jetton']> }) {
  const { master, content, isNft, name } = jetton;
  const { isTestnet } = useNetwork();
  const { verified } = useVerifyJetton({ master: master.toString({ testOnly: isTestnet }) });
  const proven = isNft ? name : verified && content?.symbol;
  return `${isNft ? 'NFT' : t('transfer.tokenContract')}${proven ? ` (${proven})` : ''}`;
}

/** Which NFT leaves. A press copies its address. */
export function NftRow({ nft: { wallet, name } }: { nft: LoadedToken }) {
  const { isTestnet: testOnly } = useNetwork();
  const address = wallet.toString({ testOnly });
  return (
    <CopiesAddress address={address}>
      <CommentRow label="NFT" text={withFirmHyphens(address)} detail={name} />
    </CopiesAddress>
  );
}
