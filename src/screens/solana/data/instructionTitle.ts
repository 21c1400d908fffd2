/*
 * Turns an instruction's name into a translated title, or into the "unknown" title when the
 * English texts have none for it.
 */
import { en } from '@/i18n/en';
import { t } from '@/i18n/t';

type TitledName = keyof typeof en.solana.instructions;

/**
 * Only own keys count, so a name such as `constructor` is unknown too.
 */
export const instructionTitle = (name: string): string =>
  t(`solana.instructions.${Object.hasOwn(en.solana.instructions, name) ? (name as TitledName) : 'unknown'}`);
