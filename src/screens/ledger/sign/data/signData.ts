/*
 * Has the hardware wallet sign a piece of app data, bound to the wallet's address, a domain and
 * the present time.
 */
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import type { Network } from '@/core/network';
import type { LedgerClient, LedgerSignedData } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { getTimeSec } from '@/sync/blocks/chainClock';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';

/** The cells are in Base64. An empty extension is none; an empty domain is signed. */
export interface DataTexts {
  data: string;
  domain: string;
  ext: string;
}

/**
 * The address and cells are parsed before the device is asked, so text that fails to parse rejects
 * the promise without a prompt. The time is taken at the call, in seconds.
 */
export const signData = async (
  client: LedgerClient,
  { acc, address, publicKey }: LedgerWallet,
  { isTestnet }: Network,
  { data, domain, ext }: DataTexts,
): Promise<LedgerSignedData> =>
  client.signData(
    { path: pathFromAccountNumber(acc, isTestnet), publicKey },
    {
      type: 'app-data',
      address: Address.parse(address),
      domain,
      data: Cell.fromBase64(data),
      ext: ext ? Cell.fromBase64(ext) : undefined,
      timestamp: getTimeSec(),
    },
  );
