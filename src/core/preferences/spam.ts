import { atom, useAtom } from 'jotai';
import { persistedAtom } from '../stores/persistedAtom';
import { storagePersistence } from '../stores/storage';

const DEFAULT_MIN_AMOUNT = 50_000_000n;

const storedMinAmount = persistedAtom(storagePersistence, 'spamMinAmount', 'text', '');

/** Nanotons. A payment with a comment that brings less counts as spam. */
export const minAmountState = atom(
  (get) => (/^-?\d+$/.test(get(storedMinAmount)) ? BigInt(get(storedMinAmount)) : DEFAULT_MIN_AMOUNT),
  (_get, set, amount: bigint) => set(storedMinAmount, amount.toString()),
);

/** Whether the comments of spam are hidden. */
export const dontShowCommentsState = persistedAtom(storagePersistence, 'dontShowComments', 'boolean', true);

export const useSpamMinAmount = () => useAtom(minAmountState);

export const useDontShowComments = () => useAtom(dontShowCommentsState);
