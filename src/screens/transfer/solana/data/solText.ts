/*
 * Turns lamports into text in SOL: 5000 of them read as 0.000005 SOL.
 */
import { unitsText } from '@/ui/format/amountTexts';

export const solText = (lamports: bigint): string => unitsText(lamports, { symbol: 'SOL', decimals: 9 });
