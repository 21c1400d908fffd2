import { z } from 'zod';

export const addCardRequestSchema = z.object({
  cardId: z.string(),
  cardholderName: z.string(),
  primaryAccountNumberSuffix: z.string(),
  localizedDescription: z.string().optional(),
  primaryAccountIdentifier: z.string().optional(),
  paymentNetwork: z.string().optional(),
  isTestnet: z.boolean().optional(),
});

export type AddCardRequest = z.infer<typeof addCardRequestSchema> & { token: string; isTestnet: boolean };

interface PhoneWallet {
  isEnabled(): Promise<boolean>;
  checkIfCardIsAlreadyAdded(primaryAccountNumberSuffix: string): Promise<boolean>;
  /** By card id. False where the phone has no wallet. */
  checkIfCardsAreAdded(cardIds: string[]): Promise<Record<string, boolean> | false>;
  canAddCard(cardId: string): Promise<boolean>;
  addCardToWallet(request: AddCardRequest): Promise<boolean>;
}

const no = async () => false as const;

/** The phone's own wallet of payment cards. Every call may fail. */
export const WalletService: PhoneWallet = {
  isEnabled: no,
  checkIfCardIsAlreadyAdded: no,
  checkIfCardsAreAdded: no,
  canAddCard: no,
  addCardToWallet: no,
};
