import { getBase64EncodedWireTransaction } from '@solana/kit';
import { z } from 'zod';
import { readBody } from '../requests';
import { service } from '../service';
import { payerNamed, solTransfer, unsignedTransaction } from './payers';
import { solanaAddress } from './requests';
import { solanaChain } from './SolanaChain';

export const shop = { address: payerNamed('shop').address, label: 'Corner Bakery', price: 50_000_000n };

/** Answers a Solana Pay transaction request with a bill of 0.05 SOL. */
export const solanaShop = service({
  name: 'solanaShop',
  host: 'service',
  state: () => null,
  routes: {
    'GET /solana-shop/order': ({ origin }) => ({ label: shop.label, icon: `${origin}/solana/pictures/CB` }),
    'POST /solana-shop/order': (call) => {
      const { account } = readBody(z.object({ account: solanaAddress }), call);
      const bill = [solTransfer(account, shop.address, shop.price)];
      const transaction = unsignedTransaction(account, solanaChain(call.world).blockhash, bill);
      return { transaction: getBase64EncodedWireTransaction(transaction), message: 'Two croissants and a coffee' };
    },
  },
});
