/*
 * Turns a parsed instruction into its translated title: by its action if there is one, else by its
 * name, else as unknown.
 */
import { en } from '@/i18n/en';
import { t } from '@/i18n/t';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';

type Title = keyof typeof en.solana.instructions;

export function instructionTitle({ name, action }: ParsedSolanaInstruction): string {
  // `hasOwn` keeps inherited names such as `toString` from passing as titles.
  const title = action ?? (Object.hasOwn(en.solana.instructions, name) ? (name as Title) : 'unknown');
  return t(`solana.instructions.${title}`);
}
