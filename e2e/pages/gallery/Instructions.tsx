/*
 * Builds raw Solana instructions byte by byte, runs them through the app's parser and draws each
 * result as a transfer sheet. Card instructions are generated from the IDL, so one added there
 * appears here too.
 */
import { base58 } from '@scure/base';
import { TransferInstructionView } from '@/screens/transfer/solana/components/TransferInstructionView';
import { nuvelaIdl } from '@/solana/instructions/nuvelaIdl';
import { parseTransactionInstructions } from '@/solana/instructions/parseInstructions';
import { TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import { SOLANA_USDC_MINT_MAINNET } from '@/sync/jettons/solanaTokens';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';

/**
 * Adding 1 keeps key(0) from being 32 zero bytes, which base58 writes as the 32 ones used below
 * for the system program.
 */
const key = (byte: number) => base58.encode(new Uint8Array(32).fill(byte + 1));
const cardProgram = key(99);
/**
 * Eight bytes, lowest first on little-endian devices, as Solana expects: 1 becomes 1 and seven
 * zeros.
 */
const u64 = (value: number) => [...new Uint8Array(BigUint64Array.of(BigInt(value)).buffer)];

const instruction = (programId: string, data: number[], accounts: string[]) => ({
  programId,
  data: Uint8Array.from(data),
  keys: accounts.map((pubkey) => ({ pubkey, isSigner: false, isWritable: false })),
});

/** After the two seeds. What an instruction takes beyond these is zeros. */
const cardArguments = new Map([
  ['depositCard', u64(10_000_000)],
  ['updateCardLimits', [...u64(1_000_000_000), ...u64(0), ...u64(25_000_500_000)]],
]);

/**
 * An instruction missing from cardArguments gets no values of its own, just the zeros around them.
 */
const ofCards = nuvelaIdl.instructions.map(({ name, discriminator, accounts }) =>
  instruction(
    cardProgram,
    [...discriminator, ...new Uint8Array(64), ...(cardArguments.get(name) ?? []), ...new Uint8Array(64)],
    accounts.map((account, index) => (account.name === 'tokenMint' ? SOLANA_USDC_MINT_MAINNET : key(index))),
  ),
);

/**
 * A transfer of 1.25 SOL, a checked transfer of 5 USDC (5_000_000 at 6 decimals) and an approval
 * of 1 unit.
 */
const ofOthers = [
  instruction('1'.repeat(32), [2, 0, 0, 0, ...u64(1_250_000_000)], [key(1), key(2)]),
  instruction(TOKEN_PROGRAM, [12, ...u64(5_000_000), 6], [key(3), SOLANA_USDC_MINT_MAINNET, key(4), key(1)]),
  instruction(TOKEN_PROGRAM, [4, ...u64(1)], [key(3), key(4), key(1)]),
];

export function Instructions() {
  const sheet = { backgroundColor: useTheme().elevation, marginHorizontal: -16, padding: 16 };
  return parseTransactionInstructions([...ofOthers, ...ofCards], cardProgram).map((parsed) => (
    <Sample key={parsed.name} name={`${parsed.program}: ${parsed.name}`} style={sheet}>
      <TransferInstructionView instruction={parsed} owner="" />
    </Sample>
  ));
}
