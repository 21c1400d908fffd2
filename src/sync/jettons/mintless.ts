import { z } from 'zod';
import { getFromService } from '@/core/service/serviceApi';
import { amountSchema } from './fields';

/** What the list says beside this isn't read: one odd picture would hide every entry, and its tokens couldn't be claimed. */
const mintlessHintSchema = z.object({
  /** In base units. */
  balance: amountSchema,
  walletAddress: z.object({ address: z.string() }),
  /** The master. */
  jetton: z.object({ address: z.string() }),
});
/** A jetton of which the owner has yet to claim a share. Until then only this list knows the balance. */
export type MintlessHint = z.infer<typeof mintlessHintSchema>;

/** `owner` in the network's friendly form. */
export const fetchMintlessHints = (owner: string): Promise<MintlessHint[]> =>
  getFromService(`/mintless/jettons/${owner}`, z.array(mintlessHintSchema), { invalid: 'Invalid mintless hints' });
