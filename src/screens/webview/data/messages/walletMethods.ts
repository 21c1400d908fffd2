/*
 * Answers a page's questions about cards in the phone's wallet. `walletCall` turns a schema and a
 * question into a `Method`: it checks the arguments, asks `WalletService`, and sends the outcome
 * through `reply`. Where the holder matters, `holderOf` finds the token by the host's address and
 * network.
 */
import { z } from 'zod';
import { warn } from '@/core/log';
import { getNuvelaToken } from '@/sync/card/nuvelaToken';
import { dispatchWalletResponse } from '../interfaces/responses';
import { addCardRequestSchema, WalletService } from '../WalletService';
import type { Method } from './method';
import type { PageHost } from './pageHost';

/** Always answers, since the page's interface is busy until then: false for wrong arguments, `onFailure` for a failure. */
const walletCall =
  <Args>(schema: z.ZodType<Args>, ask: (args: Args, host: PageHost) => Promise<unknown>, onFailure = false): Method =>
  async ({ call: { data }, host, reply }) => {
    const args = schema.safeParse(data.args);
    try {
      // The `await` has to stay inside the `try`: without it the page would be sent a promise, and
      // a rejection would slip past the `catch`. Wrong arguments stop at `&&`, so `ask` doesn't
      // run.
      dispatchWalletResponse(reply, { result: args.success && (await ask(args.data, host)) });
    } catch {
      warn(`The phone's wallet failed at ${data.name}`);
      dispatchWalletResponse(reply, { result: onFailure });
    }
  };

const text = z.string().min(1);

/** Of the page's wallet, if that is enrolled. */
function holderOf({ address, isTestnet }: PageHost) {
  const token = address && getNuvelaToken(address.toString({ testOnly: isTestnet }));
  return token ? { token, isTestnet } : undefined;
}

export const walletIsEnabled = walletCall(z.unknown(), () => WalletService.isEnabled());

export const walletCheckIfCardIsAlreadyAdded = walletCall(z.object({ primaryAccountNumberSuffix: text }), (args) =>
  WalletService.checkIfCardIsAlreadyAdded(args.primaryAccountNumberSuffix),
);

export const walletCheckIfCardsAreAdded = walletCall(z.object({ cardIds: z.array(z.string()) }), ({ cardIds }, host) =>
  WalletService.checkIfCardsAreAdded(cardIds, holderOf(host)),
);

/** In doubt the page offers to add it. */
export const walletCanAddCard = walletCall(
  z.object({ cardId: text }),
  ({ cardId }, host) => WalletService.canAddCard(cardId, holderOf(host)),
  true,
);

export const walletAddCardToWallet = walletCall(addCardRequestSchema, async (request, host) => {
  const holder = holderOf(host);
  // The holder is spread last, so its token and network win over fields of the same name in the
  // page's request.
  return holder ? WalletService.addCardToWallet({ ...request, ...holder }) : false;
});
