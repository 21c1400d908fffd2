/*
 * Handles both kinds of Solana Pay request. One that holds a link is sent to a shop, which answers
 * with a finished transaction; one that holds a recipient becomes an order to confirm or a
 * prefilled send screen. Each wait runs under the loader, and afterwards the owner is checked
 * again before a screen opens. Failures end in a message and not in a return value that callers
 * must read.
 */
import { z } from 'zod';
import { selectedAccountSelector } from '@/core/appState/appStateAtom';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { parseAmount } from '@/core/money/amounts';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { isOwnerInUse, type LinkContext, refuseLink, showError, withLoader } from '@/navigation/links/linkContext';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import type { SolanaTransferRequest } from '@/solana/payLink';
import { TOKEN_2022_PROGRAM } from '@/solana/tokenAccounts';
import { labelSchema } from '@/sync/jettons/fields';
import { mintInfo } from '@/sync/solana/mintInfo';
import { type HttpRequest, isRefusal, sendRequest } from '@/ton/client/http';
import { paramsToTransfer } from '../../../../transfer/solana/data/paramsToTransfer';

/**
 * Solana keeps amounts as unsigned 64-bit integers, so this is the largest that a transfer can
 * carry. At nine decimals it is a little over 18.4 billion whole coins.
 */
const MOST_UNITS = 2n ** 64n - 1n;
const TIMEOUT_MS = 15_000;

function selectedAddress(): string | null {
  const account = rootStore().get(selectedAccountSelector);
  return account && solanaAddressFromPublicKey(account.publicKey);
}

/**
 * Opens the confirmation of a Solana Pay link, or without an amount the send screen. Nothing if another wallet was selected
 * while the link was being read.
 */
export async function resolveAndNavigateToSolanaTransfer(
  { request }: ResolvedUrl<'solana-transfer'>,
  context: LinkContext,
): Promise<void> {
  // The software wallet must not pay in the place of the hardware wallet that is in use.
  if (context.isLedger) return showError(context, t('hardwareWallet.errors.unsupportedAsset'));
  // Read before the first wait, so the shop is told the account that was selected when the link
  // was opened.
  const account = selectedAddress();
  if (!account) return;
  if ('link' in request) {
    const params = await withLoader(context, () => askShop(request.link, account, context));
    // No params means that askShop has already shown why, so nothing more is said here.
    if (params && isOwnerInUse(context)) context.navigation.navigateSolanaTransfer({ ...params, link: context.link });
    return;
  }
  const { splToken: mint } = request;
  // Without a mint the request is for SOL, whose nine decimals are known, so nothing is looked up.
  const info = mint ? await withLoader(context, () => mintInfo(mint, context.network)) : { decimals: 9 };
  if (!isOwnerInUse(context)) return;
  // The program is checked before the amount, so neither screen opens for such a token. The amount
  // is then tested as text for a digit other than zero: "0.01" leads to the confirmation, while
  // "0.00" or no amount leads to the send screen.
  if (info.program === TOKEN_2022_PROGRAM) showError(context, t('transfer.solana.error.unsupportedToken'));
  else if (/[1-9]/.test(request.amount ?? '')) openOrder(request, info.decimals, context);
  else openSendScreen(request, context);
}

const askerOf = ({ label = '', message }: SolanaTransferRequest) => ({ label: labelSchema.parse(label), message });

/** A wallet's own code names nothing but its address. */
function openSendScreen(request: SolanaTransferRequest, { navigation, link }: LinkContext): void {
  // The amount isn't passed on: here it is either missing or zero.
  const { recipient: target, splToken: token, memo: comment, reference } = request;
  const app = askerOf(request);
  navigation.navigateSolanaSimpleTransfer({ target, token, comment, reference, app, link }, { push: true });
}

function openOrder(request: SolanaTransferRequest, decimals: number, context: LinkContext): void {
  const { recipient: target, amount: text = '', splToken: mint, memo, reference } = request;
  // Decimals scale the text to whole units: "1.5" at six decimals is 1500000. A null and a number
  // above the limit get the same message.
  const amount = parseAmount(text, decimals);
  if (amount === null || amount > MOST_UNITS) {
    showError(context, t('transfer.error.invalidAmount'));
    return;
  }
  const token = mint ? { mint, decimals } : null;
  const order = { target, amount, token, comment: memo ?? null, reference, app: askerOf(request) };
  context.navigation.navigateSolanaTransfer({ type: 'order', order: { type: 'solana', ...order }, link: context.link });
}

const shopSchema = z.object({ label: labelSchema, icon: z.string() });
const billSchema = z.object({ transaction: z.string(), message: z.string().optional() });

/** The shop may say who it is, and then builds a transaction for this account. */
async function askShop(url: string, account: string, context: LinkContext): Promise<SolanaTransferParams | undefined> {
  const ask = (request: Omit<HttpRequest, 'url'>) => sendRequest({ url, ...request }, { timeout: TIMEOUT_MS });
  // A shop that refuses the GET may still make bills, so a refusal just leaves the greeting
  // undefined. Any other error is thrown on, and the POST is never sent.
  const greeting = await ask({ method: 'GET', headers: {} }).catch((error) => {
    if (!isRefusal(error)) throw error;
  });
  // Label and icon are taken together: if either is missing or malformed, the shop stays unnamed,
  // but its bill is still asked for.
  const shop = shopSchema.safeParse(greeting?.body).data;
  const body = JSON.stringify({ account });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await ask({ method: 'POST', headers, body });
  const bill = billSchema.safeParse(answer.body).data;
  if (!bill) return refuseLink(context);
  const { transaction, message } = bill;
  // Many a known site sends its visitors on to whatever address a link names.
  const domain = new URL(answer.url).hostname.toLowerCase();
  const app = { label: shop?.label, image: shop?.icon, domain, message };
  const params = { type: 'transaction', transaction, app } as const;
  // The conversion runs here just to learn whether the transaction can be read. Its result is
  // dropped, and the params themselves are handed on.
  return (await paramsToTransfer(params)) ? params : showError(context, t('transfer.solana.error.unreadable'));
}
