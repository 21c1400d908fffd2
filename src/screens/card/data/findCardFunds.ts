import { getAppState, type WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import { equalBytes } from '@/ton/bytes';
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
  // Accounts on Solana belong to the key, and stay with another wallet of it.
  const keyStays = getAppState().addresses.filter((other) => equalBytes(other.publicKey, publicKey)).length > 1;
  const solanaAddress = keyStays ? undefined : solanaAddressFromPublicKey(publicKey);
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
