import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '../../settings/removal/data/obstacle';
import { fetchAccountsList, fetchAccountsPublic } from './fetchAccounts';
import { openNuvelaToken } from './nuvelaToken';
import { statusOf } from './postToCardService';
import { fetchUserState, NuvelaUserState } from './useNuvelaAccountStatus';

/** What a wallet has at the card service, which deleting it would leave behind. */
export const findCardFunds: DeletionCheck = async (account, { isTestnet }) => {
  const balances = await fetchBalances(account, isTestnet);
  if (balances.some((balance) => Number(balance) > 0)) return { title: t('deleteAccount.error.hasFunds') };
  if (balances.some((balance) => !/^-?\d+(\.\d+)?$/.test(balance))) throw new Error("A card's balance can't be read");
  return null;
};

async function fetchBalances({ address, publicKey }: WalletAccount, isTestnet: boolean): Promise<string[]> {
  const token = openNuvelaToken(address.toString({ testOnly: isTestnet }));
  if (token && (await isOk(token, isTestnet))) {
    const { accounts, prepaidCards } = await fetchAccountsList(token, isTestnet);
    return [...accounts.map(({ balance }) => balance), ...prepaidCards.map(({ fiatBalance }) => fiatBalance)];
  }
  // Solana accounts count also beside another wallet of the key: once that is enrolled, its list may lack them.
  const solanaAddress = solanaAddressFromPublicKey(publicKey);
  return (await fetchAccountsPublic({ address, solanaAddress, isTestnet })).map(({ balance }) => balance);
}

async function isOk(token: string, isTestnet: boolean): Promise<boolean> {
  try {
    return (await fetchUserState(token, isTestnet))?.state === NuvelaUserState.Ok;
  } catch (error) {
    if (statusOf(error) === 401) return false;
    throw error;
  }
}
