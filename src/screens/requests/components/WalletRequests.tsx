import { Fragment } from 'react';
import { rememberLast } from '@/core/calls/rememberLast';
import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import { useServerConfig } from '@/sync/config/serverConfig';
import { type AddressBookContext, useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import type { Address } from '@/ton/address';
import { TapShield } from '@/ui/components/TapShield';
import { OnHome } from '@/ui/sections/OnHome';
import { useFew } from '@/ui/sections/useFew';
import { useWalletRequestsWatcher } from '../data/useWalletRequestsWatcher';
import { awaitsAnswerOf, type WalletRequest } from '../data/walletRequest';
import { WalletRequestItem } from './WalletRequestItem';

const FEW = 3;

/** Each request is looked up once: a list of thousands changes with every one that comes. */
const contactsWith = rememberLast((asContact: AddressBookContext['asContact']) => {
  const verdicts = new WeakMap<WalletRequest, boolean>();
  return (request: WalletRequest): boolean => {
    const isContact = verdicts.get(request) ?? !!asContact(request.requestor);
    verdicts.set(request, isContact);
    return isContact;
  };
});

/** Home's block of the questions that wait for the wallet's answer, oldest first. Among too many, those of contacts lead. */
export function WalletRequests({ address }: { address: Address }) {
  const isBlocked = useIsBlocked();
  const { asContact } = useAddressBookContext();
  const waiting = useWalletRequestsWatcher(address).filter(
    (request) => awaitsAnswerOf(address, request) && !isBlocked(request.requestor),
  );
  const isContact = contactsWith(asContact);
  const contactsFirst = (requests: WalletRequest[]) => [
    ...requests.filter(isContact),
    ...requests.filter((request) => !isContact(request)),
  ];
  const [few, more] = useFew(waiting.length > FEW ? contactsFirst(waiting) : waiting, FEW);

  return (
    // Another wallet's don't leave one by one.
    <OnHome key={`${address}`}>
      {few.map((request, place) => (
        <Fragment key={request.requestId}>
          <WalletRequestItem request={request} address={address} />
          {/* Half of it passes while the one before fades, and this one moves up. */}
          {/* biome-ignore lint/suspicious/noArrayIndexKey: it rises again when the card moves to where another was */}
          <TapShield key={place} ms={1000} />
        </Fragment>
      ))}
      {more}
    </OnHome>
  );
}

/** Whether an address is on the user's deny list or the service's list of spam. */
function useIsBlocked(): (address: string) => boolean {
  const network = useNetwork();
  const { isDenyAddress } = useAddressBookContext();
  const spam = useServerConfig().data?.wallets.spam;
  return (address) => isDenyAddress(address) || !!spam?.includes(addressKey(address, network));
}
