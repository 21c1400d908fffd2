import { isIos } from '@/platform/os';
import { walletPay } from '@/platform/walletPay';
import { credentialsBesides, type ProvisioningCredential, rewriteCredentials } from './credentialSet';
import { getNuvelaToken } from './nuvelaToken';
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

async function fetchProvisioningCredentials(address: string, isTestnet: boolean): Promise<ProvisioningCredential[]> {
  const token = getNuvelaToken(address);
  if (!token) return [];
  const cards = await fetchApplePayCredentials(token, isTestnet).catch(() => null);
  return (cards ?? []).map(({ id, title, lastFourDigits, cardholderName, assetName, assetUrl }) => ({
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
