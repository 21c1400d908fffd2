import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { getAppInstanceKeyPair } from '@/core/appState/instanceKey';
import { settings } from '@/core/settings';
import { toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { sendRequest } from '@/ton/client/http';
import { safeSign } from '@/ton/keys/sign';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { walletConfigFromContract } from '@/ton/wallets/walletConfig';

interface Signing {
  account: Pick<WalletAccount, 'publicKey' | 'version'>;
  isTestnet: boolean;
  secretKey: Uint8Array;
  /** The app's client id, or the session of a sign-in link. */
  key: Uint8Array;
  endpoint: string;
}

/** Binds a session to the wallet, an endpoint and this installation. Raises when key or endpoint don't fit their cell. */
export async function signConnectAnswer({ account, isTestnet, secretKey, key, endpoint }: Signing) {
  const contract = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  const { walletConfig, type: walletType } = walletConfigFromContract(contract);
  const installation = await getAppInstanceKeyPair();
  const cell = beginCell()
    .storeCoins(0)
    .storeBytes(key)
    .storeAddress(contract.address)
    .storeMaybeRef(beginCell().storeBytes(utf8.encode(endpoint)).endCell())
    .storeRef(beginCell().storeBytes(installation.publicKey).endCell())
    .endCell();
  return {
    key: toBase64(key),
    appPublicKey: toBase64(installation.publicKey),
    address: contract.address.toString({ testOnly: isTestnet }),
    walletType,
    walletConfig,
    walletSig: toBase64(safeSign(cell, secretKey)),
    endpoint,
    testnet: isTestnet,
  };
}

interface ConnectAnswer extends Awaited<ReturnType<typeof signConnectAnswer>> {
  /** Of the connect service; the maker's own when absent. */
  reportOrigin?: string;
  name?: string;
  kind: 'tonconnect-v2' | 'quillon-x';
}

/** Tells the older connect service of a connection. False when it refuses; raises when it says neither. */
export async function connectAnswer(answer: ConnectAnswer): Promise<boolean> {
  const { reportOrigin = settings.CONNECT_SERVICE_URL, name, testnet, kind, ...signed } = answer;
  const request = {
    url: `${reportOrigin}/connect/answer`,
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...signed, name, testnet, kind }),
  } as const;
  const { body } = await sendRequest(request, { timeout: 5000 });
  const said = z.object({ ok: z.boolean() }).safeParse(body);
  if (!said.success) throw new Error('Failed to post connect answer');
  return said.data.ok;
}
