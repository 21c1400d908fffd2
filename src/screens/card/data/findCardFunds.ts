import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { addressKey } from '@/sync/cache/addressKey';
import { queryClient } from '@/sync/cache/queryClient';
import type { GeneralNuvelaAccount, NuvelaPrepaidCard } from '@/sync/card/cardRecords';
import { fetchAccountsList, fetchAccountsPublic } from '@/sync/card/fetchAccounts';
import { openNuvelaToken } from '@/sync/card/nuvelaToken';
import { statusOf } from '@/sync/card/postToCardService';
import { fetchUserState, NuvelaUserState } from '@/sync/card/useNuvelaAccountStatus';
import { nuvelaAccountsQuery } from '@/sync/card/useNuvelaAccounts';

/** What a wallet has at the card service, which deleting it would leave behind. */
export const findCardFunds: DeletionCheck = async (account, network) => {
  const balances = await fetchBalances(account, network);
  if (balances.some((balance) => Number(balance) > 0)) {
    return { title: t('deleteAccount.error.hasFunds'), message: t('products.nuvela.pageTitles.general') };
  }
  if (balances.some((balance) => !/^-?\d+(\.\d+)?$/.test(balance))) throw new Error("A card's balance can't be read");
  return null;
};

async function fetchBalances({ address, publicKey }: WalletAccount, network: Network): Promise<string[]> {
  const { isTestnet } = network;
  const owner = addressKey(address, network);
  const token = openNuvelaToken(owner);
  if (token && (await isOk(token, isTestnet))) {
    const { accounts, prepaidCards } = await fetchAccountsList(token, isTestnet);
    return balancesOf(accounts, prepaidCards);
  }
  // Solana accounts count also beside another wallet of the key: once that is enrolled, its list may lack them.
  const solanaAddress = solanaAddressFromPublicKey(publicKey);
  const accounts = await fetchAccountsPublic({ address, solanaAddress, isTestnet });
  // Of prepaid cards the service tells only a wallet that is signed in. One that was goes by what it last heard.
  const lastList = queryClient.getQueryData(nuvelaAccountsQuery(owner, 'private', network).queryKey);
  return balancesOf(accounts, lastList?.prepaidCards);
}

const balancesOf = (
  accounts: readonly GeneralNuvelaAccount[],
  prepaidCards: readonly NuvelaPrepaidCard[] = [],
): string[] => [...accounts.map(({ balance }) => balance), ...prepaidCards.map(({ fiatBalance }) => fiatBalance)];

async function isOk(token: string, isTestnet: boolean): Promise<boolean> {
  try {
    return (await fetchUserState(token, isTestnet))?.state === NuvelaUserState.Ok;
  } catch (error) {
    if (statusOf(error) === 401) return false;
    throw error;
  }
}
