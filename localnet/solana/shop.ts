/*
 * Makes a bill out of nothing but an order number and looks on the chain for its payment, so the
 * shop stores no orders. The order page builds the bill with its pay link, fetches the
 * transactions that name the bill's first reference, and puts each to `objectionTo`. One without
 * an objection makes the order paid. The second way in hands a wallet an unsigned transfer to
 * sign, and has no part in the order pages.
 */
import { type Address, getBase64EncodedWireTransaction } from '@solana/kit';
import { SYSTEM_PROGRAM_ADDRESS } from '@solana-program/system';
import { TOKEN_PROGRAM_ADDRESS } from '@solana-program/token';
import { z } from 'zod';
import { htmlPage } from '../pages/htmlPage';
import { readBody, readPart } from '../requests';
import { service } from '../service';
import { payerNamed, solTransfer, unsignedTransaction } from './payers';
import { solanaAddress } from './requests';
import { type Landed, solanaChain } from './SolanaChain';
import { mints, tokenAccountOf } from './tokens';

/**
 * `price` is in lamports and has to agree with the '0.05' in `billOf`, which goes into the link.
 */
export const shop = { address: payerNamed('shop').address, label: 'Corner Bakery', price: 50_000_000n };

const MEMO_PROGRAM = 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr';

/** How many accounts a transfer has of its own, by its program and the first byte of its data. */
const ownAccounts = new Map([
  [`${SYSTEM_PROGRAM_ADDRESS} 2`, 2],
  [`${TOKEN_PROGRAM_ADDRESS} 3`, 3],
  [`${TOKEN_PROGRAM_ADDRESS} 12`, 4],
]);

interface Bill {
  price: string;
  /** In the smallest unit. */
  amount: bigint;
  /** SOL if absent. */
  mint?: Address;
  memo: string;
  /** By the first one the shop finds the payment. */
  references: Address[];
  link: string;
}

/** Every odd order costs 1 USDC, the others cost SOL. */
function billOf(order: number): Bill {
  // The text goes into the link and the number into the check, so both must name the same sum: '1'
  // at 6 decimals is 1_000_000n.
  const [price, amount, mint] = order % 2 ? (['1', 1_000_000n, mints.usdc] as const) : (['0.05', shop.price] as const);
  const memo = `Order ${order}`;
  // The first reference belongs to one order and must come out the same at each request, since the
  // payment is looked up by it. The second is shared by all orders.
  const references = [payerNamed(memo).address, payerNamed('till').address];
  const query = new URLSearchParams({ amount: price, label: shop.label, memo });
  if (mint) query.set('spl-token', mint);
  for (const reference of references) query.append('reference', reference);
  // `URLSearchParams` writes a space as '+', and a real plus as %2B, so this replacement touches
  // only spaces.
  const link = `solana:${shop.address}?${query}`.replaceAll('+', '%20');
  return { price: `${price} ${mint ? 'USDC' : 'SOL'}`, amount, mint, memo, references, link };
}

/** Why a shop that goes by the protocol doesn't take this for the bill's payment. Null if it does. */
function objectionTo({ err, steps, before, after }: Landed, { amount, mint, memo, references }: Bill): string | null {
  if (err) return 'the transaction has failed';
  // Only the last two instructions are looked at. Others, such as one that creates a token
  // account, may stand before them.
  const [transfer, note] = steps.toReversed();
  const own = ownAccounts.get(`${transfer?.programId} ${transfer?.data[0]}`);
  if (!own) return 'the last instruction is no transfer';
  // Both lists turn into text joined by commas, so the number and the order of the references must
  // agree too.
  if (`${transfer!.accounts.slice(own)}` !== `${references}`) return 'the transfer has not the references of the bill';
  const isNote = note?.programId === MEMO_PROGRAM && note.accounts.length === 0;
  if (!isNote || `${note.data}` !== memo) return 'the memo of the bill does not stand right before the transfer';
  // What counts is how the shop's holdings changed, not the amount that the instruction names.
  const holdings = [before, after].map((holders) =>
    mint ? holders.get(tokenAccountOf(shop.address, mint))?.token?.amount : holders.get(shop.address)?.lamports,
  );
  // An account that didn't exist counts as 0, as before the shop's first USDC. More than the bill
  // asks for is accepted.
  const [had = 0n, has = 0n] = holdings;
  return has - had < amount ? 'too little has arrived' : null;
}

/** Sells by payment links, and by a transaction request with a bill of 0.05 SOL. */
export const solanaShop = service({
  name: 'solanaShop',
  host: 'service',
  state: () => null,
  routes: {
    'GET /solana-shop/orders/:order': ({ world, parameters }) => {
      const order = readPart('order', () => z.coerce.number().int().parse(parameters.order));
      const bill = billOf(order);
      const objections = solanaChain(world)
        .historyOf(bill.references[0]!)
        .map((landed) => objectionTo(landed, bill));
      // One good payment outweighs any failed tries. With no transaction at all `objections[0]` is
      // undefined, and the page says that it waits.
      const verdict = objections.includes(null) ? 'Paid' : objections[0] && `Not paid: ${objections[0]}`;
      return htmlPage({
        title: shop.label,
        body: `<meta http-equiv="refresh" content="2"><h1>${shop.label}</h1><h2>${bill.memo}</h2><p>${bill.price}</p>
<p role="status">${verdict ?? 'Waiting for your payment'}</p>
<p><a href="http://127.0.0.1:8081/?link=${encodeURIComponent(bill.link)}" target="_blank">Pay in Quillon</a></p>
<p><a href="${order + 1}">Next order</a></p>`,
      });
    },
    'GET /solana-shop/order': ({ origin }) => ({ label: shop.label, icon: `${origin}/solana/pictures/CB` }),
    'POST /solana-shop/order': (call) => {
      const { account } = readBody(z.object({ account: solanaAddress }), call);
      const bill = [solTransfer(account, shop.address, shop.price)];
      // The caller's account pays the fee and has to sign. No reference or memo goes along, so no
      // order page finds this payment.
      const transaction = unsignedTransaction(account, solanaChain(call.world).blockhash, bill);
      return { transaction: getBase64EncodedWireTransaction(transaction), message: 'Two croissants and a coffee' };
    },
  },
});
