/*
 * Prepares the amounts of a Solana instruction for display. The decoded fields lead to a mint, and
 * the mint to a symbol, decimals and a dollar price. Where the fields name no mint, a query on the
 * source account supplies it, so symbol and worth may arrive only in a later render.
 */
import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import { SOLANA_USDC_MINT_DEVNET } from '@/sync/jettons/solanaTokens';
import { usePrice } from '@/sync/prices/prices';
import { dollarsFor, withNineDecimals } from '@/sync/solana/dollarsFor';
import { accountMintQuery } from '@/sync/solana/mintInfo';
import { type TokenDisplay, useTokenDisplay } from '@/sync/solana/tokenDisplay';
import { formatUnits } from '@/ton/coins';
import { formatAmount } from '@/ui/format/currency';

/** The card program names this one on devnet, where the holdings have another. */
const PUBLIC_DEVNET_USDC = '4zMMC9srt5Ri5X14GAgXhaHii3GnPAEERYPJgZJDncDU';

const unknownToken: TokenDisplay = { symbol: '?', decimals: undefined };

/** The fields of an instruction, with its amounts as they are shown. */
export function useSolanaTransferInstruction(instruction: ParsedSolanaInstruction, owner: string) {
  const fields = instructionFields(instruction);
  const { from, validAmount, isNative } = fields;

  // The account is looked up only for a valid amount that isn't native and whose mint the fields
  // don't give.
  const source = validAmount !== null && !isNative && !fields.mint ? (from ?? '') : '';
  const { data: mintOfSource } = useQuery({ ...accountMintQuery(source, useNetwork()), enabled: !!source });
  const named = fields.mint ?? mintOfSource;
  const mint = named === PUBLIC_DEVNET_USDC ? SOLANA_USDC_MINT_DEVNET : named;

  const display = useTokenDisplay(owner, mint);
  // Without a mint `textOf` falls back on "?" and no decimals: 1500000n units are formatted as
  // 1500000 whole ones.
  const { symbol, decimals } = isNative || mint ? display : unknownToken;
  /** In base units while the decimals aren't known. */
  const textOf = (units: bigint) => `${formatAmount(formatUnits(units, decimals ?? 0))} ${symbol}`;

  const prices = usePrice();
  const priceUSD = isNative ? prices[2].price.usd : dollarsFor(mint ?? '', prices);
  // An amount of 0n is falsy and has no worth, though `amount` still shows it. Unknown decimals
  // rule out a worth as well, since the units couldn't be scaled.
  const isValued = validAmount && decimals !== undefined && priceUSD > 0;
  return {
    ...fields,
    textOf,
    amount: validAmount === null ? null : textOf(validAmount),
    worth: isValued ? { amount: withNineDecimals(validAmount, decimals), priceUSD } : null,
  };
}
