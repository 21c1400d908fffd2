import { z } from 'zod';
import { isIos } from '@/platform/os';
import { walletPay } from '@/platform/walletPay';
import { type CardHolder, fetchApplePayCredentials, issuerOf } from '@/sync/card/provisioning';

export const addCardRequestSchema = z.object({
  cardId: z.string(),
  cardholderName: z.string(),
  primaryAccountNumberSuffix: z.string(),
  localizedDescription: z.string().optional(),
  primaryAccountIdentifier: z.string().optional(),
  paymentNetwork: z.string().optional(),
  isTestnet: z.boolean().optional(),
});

export type AddCardRequest = z.infer<typeof addCardRequestSchema> & CardHolder;

/** A phone knows cards by their last digits alone. Without a holder the service names none. */
async function digitsById(holder: CardHolder | undefined): Promise<ReadonlyMap<string, string>> {
  const cards = holder ? await fetchApplePayCredentials(holder.token, holder.isTestnet) : [];
  if (!cards) throw new Error('Failed to fetch provisioning list');
  return new Map(cards.map(({ id, lastFourDigits }) => [id, lastFourDigits]));
}

/** The phone's own wallet of payment cards, as the service's pages ask it. Every call may fail. */
export const WalletService = {
  isEnabled: (): Promise<boolean> => walletPay.isAvailable(),

  checkIfCardIsAlreadyAdded: (primaryAccountNumberSuffix: string): Promise<boolean> =>
    walletPay.hasCard(primaryAccountNumberSuffix),

  async checkIfCardsAreAdded(cardIds: string[], holder?: CardHolder): Promise<Record<string, boolean>> {
    const known = await digitsById(holder);
    const answers: [string, boolean][] = [];
    for (const id of cardIds) {
      const digits = known.get(id);
      answers.push([id, !!digits && (await walletPay.hasCard(digits))]);
    }
    return Object.fromEntries(answers);
  },

  /** Android finds out only when it is tried. */
  async canAddCard(cardId: string, holder?: CardHolder): Promise<boolean> {
    if (!isIos) return true;
    if (!(await walletPay.isAvailable())) return false;
    const digits = (await digitsById(holder)).get(cardId);
    return !!digits && !(await walletPay.hasCard(digits));
  },

  addCardToWallet(request: AddCardRequest): Promise<boolean> {
    const { cardId, cardholderName: holder, primaryAccountNumberSuffix: digits, localizedDescription } = request;
    const card = { holder, digits, description: localizedDescription || 'Nuvela' };
    return walletPay.addCard(card, issuerOf(cardId, request, request.paymentNetwork));
  },

  // These belong to an extension of the phone's wallet, which the app doesn't have.
  getShouldRequireAuthenticationForAppleWallet: async (): Promise<boolean> => false,
  setShouldRequireAuthenticationForAppleWallet: async (_isRequired: boolean): Promise<void> => {},
  getIsDefaultWallet: async (): Promise<boolean> => false,
  setDefaultWallet: async (): Promise<void> => {},
};
