/*
 * Gives the screen its two lists of listings. Both go through one cached query per network, which
 * fetches the list and keeps those that hold at that moment. What depends on the device or the
 * wallet, such as region, platform and invite, is applied afterwards on each render, outside the
 * cache.
 */
import { useQuery } from '@tanstack/react-query';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useCountryCodes } from '@/core/getCountryCodes';
import { networkName, useNetwork } from '@/core/network';
import { isIos } from '@/platform/os';
import { chainNow } from '@/sync/blocks/chainClock';
import { queries } from '@/sync/cache/queries';
import { useIsNuvelaInvited } from '@/sync/card/useIsNuvelaInvited';
import {
  type BrowserListing,
  fetchBrowserListings,
  fetchNuvelaBrowserListings,
  filterByStoreGeoListings,
  processListings,
  type SentListing,
} from './listings';

/**
 * One shared array, so that the result keeps its identity between renders while there is nothing
 * to show.
 */
const none: BrowserListing[] = [];

function useList(keyOf: typeof queries.browserListings, fetchList: () => Promise<SentListing[]>, enabled = true) {
  const network = useNetwork();
  const { data } = useQuery({
    queryKey: keyOf(networkName(network)),
    // Dates are judged when the list is fetched, not when it is shown. Test listings are filtered
    // here too, which is why the network belongs in the key.
    queryFn: async () => processListings(await fetchList(), network.isTestnet, chainNow()),
    enabled,
    staleTime: 3_600_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });
  return data ?? none;
}

/** The maker's listings for the device's region. iPhones have none. */
export function useBrowserListings(): BrowserListing[] {
  // Turning the query off stops the request but not the reading of cached data, so the platform is
  // checked again below.
  const listings = useList(queries.browserListings, fetchBrowserListings, !isIos);
  const codes = useCountryCodes();
  return isIos ? none : listings.filter(filterByStoreGeoListings(codes));
}

/** The card service's listings, if it has invited the selected wallet. */
export function useNuvelaBrowserListings(): BrowserListing[] {
  const { isTestnet } = useNetwork();
  const invite = useIsNuvelaInvited(useSelectedAccount()?.address, isTestnet);
  // The list is requested whatever the invite says. The invite decides what is handed out, and an
  // unknown one counts as none.
  const listings = useList(queries.nuvelaBrowserListings, fetchNuvelaBrowserListings);
  return invite?.allowed ? listings : none;
}
