import { isIos } from '@/platform/os';
import { walletPay } from '@/platform/walletPay';
import { credentialsBesides, type ProvisioningCredential, rewriteCredentials } from './credentialSet';
import { openNuvelaToken } from './nuvelaToken';
import { statusOf } from './postToCardService';
import { fetchApplePayCredentials } from './provisioning';

/** Brings a wallet's records in line with the service and the phone's wallet. Never fails. */
export async function updateProvisioningCredentials(address: string, isTestnet: boolean): Promise<void> {
  // No token goes into the keychain of a phone that can't add a card.
  if (!isIos || !(await walletPay.isAvailable().catch(() => false))) return;
  await rewriteCredentials(async () => {
    const kept = await credentialsBesides([address]);
    return filterOutAlreadyAddedCredentials([...kept, ...(await fetchProvisioningCredentials(address, isTestnet))]);
  });
}

async function filterOutAlreadyAddedCredentials(records: readonly ProvisioningCredential[]) {
  const addable = [];
  for (const record of records) if (!(await walletPay.hasCard(record.primaryAccountSuffix))) addable.push(record);
  return addable;
}

/** None for a token that is refused. Raises when it can't be known: what is stored then stays. */
async function fetchProvisioningCredentials(address: string, isTestnet: boolean): Promise<ProvisioningCredential[]> {
  const token = openNuvelaToken(address);
  if (!token) return [];
  const cards = await fetchApplePayCredentials(token, isTestnet).catch((error) => {
    if (statusOf(error) === 401) return [];
    throw error;
  });
  return cards.map(({ id, title, lastFourDigits, cardholderName, assetName, assetUrl }) => ({
    identifier: id,
    token,
    label: title,
    primaryAccountSuffix: lastFourDigits,
    cardholderName,
    address,
    assetName,
    assetUrl,
    isTestnet: isTestnet ? 1 : 0,
  }));
}
