import { z } from 'zod';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { Address, parseAddress } from '@/ton/address';

export const walletRequestSchema = z.looseObject({
  /** The answer signs it among fields that "|" joins. With that sign in it, a "declined" could read "confirmed". */
  requestId: z.string().refine((id) => !id.includes('|')),
  status: z.enum(['pending', 'confirmed', 'declined', 'expired']),
  /** The wallet that asks, in any form. */
  requestor: z.string().refine(parseAddress),
  /** A stranger's text, cut beyond what a card has room for: home would stand still while it lays out a novel. */
  message: z
    .string()
    .transform((text) => text.slice(0, 1000))
    .nullish(),
});

/** One wallet's question to another: "is this your address?" */
export type WalletRequest = z.infer<typeof walletRequestSchema>;
export type WalletRequestStatus = WalletRequest['status'];
export type RequestAnswer = Extract<WalletRequestStatus, 'confirmed' | 'declined'>;

/** Anybody can ask, so a record that can't be read is dropped alone. */
export function readRequests(records: unknown): WalletRequest[] {
  if (!Array.isArray(records)) return [];
  const requests = records.flatMap((record) => walletRequestSchema.safeParse(record).data ?? []);
  const dropped = records.length - requests.length;
  // Once for a list, which could else push all other faults out of the log.
  if (dropped > 0) captureError('Invalid wallet request', 'walletRequest:read', { dropped });
  return requests;
}

/** How a wallet names itself to the service. Its list is kept under the same text. */
export const ownAddress = (address: Address, { isTestnet }: Network): string =>
  address.toString({ bounceable: false, testOnly: isTestnet });

/** The list has the wallet's own questions too. */
export const awaitsAnswerOf = (wallet: Address, { status, requestor }: WalletRequest): boolean =>
  status === 'pending' && !Address.parse(requestor).equals(wallet);
