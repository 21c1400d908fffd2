import { z } from 'zod';
import { errorText, warn } from '@/core/log';
import { tolerantRecord } from '@/core/service/schemas';
import { isIos } from '@/platform/os';
import { walletPay } from '@/platform/walletPay';

// On iOS the keychain holds a record for each card that could still be added, with the token that would add it.

export const credentialsKey = 'PaymentPassCredentials';

export const credentialCodec = z.object({
  /** The card's id. */
  identifier: z.string(),
  token: z.string(),
  label: z.string(),
  primaryAccountSuffix: z.string(),
  cardholderName: z.string(),
  /** Of the wallet, not of the card. */
  address: z.string(),
  assetName: z.string().optional(),
  assetUrl: z.string().optional(),
  isTestnet: z.literal([0, 1]).optional(),
});
export type ProvisioningCredential = z.infer<typeof credentialCodec>;

export async function getCredentials(): Promise<ProvisioningCredential[]> {
  const text = isIos && (await walletPay.readItem(credentialsKey));
  try {
    return text ? Object.values(tolerantRecord(credentialCodec).parse(JSON.parse(text))) : [];
  } catch {
    return [];
  }
}

function setCredentials(records: readonly ProvisioningCredential[]): Promise<void> {
  const set = Object.fromEntries(records.map((record) => [record.identifier, record]));
  return walletPay.writeItem(credentialsKey, records.length > 0 ? JSON.stringify(set) : null);
}

let lastRun = Promise.resolve();

/** Each run writes the whole set, so they wait for each other. One that fails leaves it as it was, and raises nothing. */
export function rewriteCredentials(make: () => Promise<readonly ProvisioningCredential[]>): Promise<void> {
  if (!isIos) return lastRun;
  lastRun = lastRun
    .then(make)
    .then(setCredentials)
    .catch((error) => warn(`The phone wallet's credentials stay as they were: ${errorText(error)}`));
  return lastRun;
}

export const credentialsBesides = async (addresses: readonly string[]) =>
  (await getCredentials()).filter(({ address }) => !addresses.includes(address));

export const removeProvisioningCredentials = (...addresses: string[]): Promise<void> =>
  rewriteCredentials(() => credentialsBesides(addresses));

export const clearProvisioningCredentials = (): Promise<void> => rewriteCredentials(async () => []);
