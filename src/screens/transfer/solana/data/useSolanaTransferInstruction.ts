import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import { associatedTokenAddress } from '@/solana/tokenAccounts';
import { SOLANA_USDC_MINT_DEVNET } from '@/sync/jettons/solanaTokens';
import { usePrice } from '@/sync/prices/prices';
import { accountHoldingsQuery } from '@/sync/solana/accountHoldings';
import { dollarsFor, withNineDecimals } from '@/sync/solana/dollarsFor';
import { isSolanaImitation, useTokenDisplay } from '@/sync/solana/tokenDisplay';
import { unitsText } from '@/ui/format/amountTexts';

/** The card program names this one on devnet, where the holdings have another. */
const PUBLIC_DEVNET_USDC = '4zMMC9srt5Ri5X14GAgXhaHii3GnPAEERYPJgZJDncDU';
/** As an approval, it is without a limit. */
const MOST_UNITS = 2n ** 64n - 1n;

/** The fields of an instruction, with its amounts as they are shown. */
export function useSolanaTransferInstruction(instruction: ParsedSolanaInstruction, owner: string) {
  const fields = instructionFields(instruction);
  const { from, to, takes, validAmount, isNative } = fields;
  const network = useNetwork();
  const takesAll = takes === 'all';

  const isAsked = (!!takes && !takesAll) || (validAmount !== null && !isNative && !fields.mint);
  const source = (isAsked && from) || '';
  const { data: holdings } = useQuery({ ...accountHoldingsQuery(source, network), enabled: !!source });
  const named = isNative ? undefined : (fields.mint ?? holdings?.mint);
  const mint = named === PUBLIC_DEVNET_USDC ? SOLANA_USDC_MINT_DEVNET : named;

  const hasHolder = !!to && fields.holder !== null;
  const { data: paid } = useQuery({ ...accountHoldingsQuery(to ?? '', network), enabled: hasHolder });
  const holder = hasHolder && !paid?.closer ? (fields.holder ?? paid?.owner) : undefined;

  const display = useTokenDisplay(owner, mint);
  const isUnread = (!!source && holdings === undefined) || display.decimals === undefined;
  /** Null where there is no token to name, so that base units are shown. Undefined until it has been read. */
  const unit = isUnread ? undefined : isNative || mint ? display : null;
  const textOf = (units: bigint) => (unit === undefined ? undefined : unitsText(units, unit));

  const units = takesAll ? null : takes ? holdings && (holdings[takes] ?? null) : validAmount;
  const isUnlimited = instruction.action === 'approve' && units === MOST_UNITS;
  const amountOf = (units: bigint) =>
    isUnlimited && unit ? t('solana.unlimited', { symbol: unit.symbol }) : textOf(units);
  const amount = takesAll ? t('solana.wholeBalance') : units === undefined || units === null ? units : amountOf(units);

  const prices = usePrice();
  const priceUSD = isNative ? prices[2].price.usd : dollarsFor(mint ?? '', prices);
  const decimals = unit?.decimals;
  const isValued = units && !isUnlimited && decimals !== undefined && priceUSD > 0;
  const tokenAccount = () => named && associatedTokenAddress(owner, named, instruction.programId);
  // What is moved within the wallet may go on to somebody else.
  const isKept = isValued && from !== owner && (to === owner || to === tokenAccount());
  return {
    ...fields,
    textOf,
    /** Undefined until it has been read, and null without one. */
    amount,
    isScam: isSolanaImitation(mint, display.symbol),
    /** Whose token account gets it, if it is one and that is certain. */
    holder,
    isRead: amount !== undefined && !(fields.limits && isUnread) && !(hasHolder && paid === undefined),
    worth: isValued ? { amount: withNineDecimals(units, decimals), priceUSD, prefix: isKept ? '' : '-' } : null,
  };
}
