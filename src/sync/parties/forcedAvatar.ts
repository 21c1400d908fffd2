import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import { type ContractInfo, useContractInfo } from './contractInfo';
import { useOwnNuvelaAccounts } from './ownNuvelaAccounts';
import { type ServiceAddressCheck, useServiceAddressCheck } from './serviceAddress';

/** A known service whose picture stands in place of the avatar drawn from an address. */
export type ForcedAvatarType = 'nuvela' | 'changelly' | 'postcash' | 'cashback' | 'dedust';

export interface ForcedAvatarChoice {
  type: ForcedAvatarType;
  /** Anybody can write a known operation into a message: a verified badge needs better reasons. */
  proven: boolean;
}

interface ForcedAvatarInputs {
  /** In friendly form. */
  address?: string;
  /** Looked up when it is absent. Null: nothing is known. */
  contractInfo?: ContractInfo | null;
  skipOwnNuvelaCheck?: boolean;
  isCashbackOp?: boolean;
}

/** The service behind an address or an operation, if the app knows one. */
export function useForcedAvatarType(inputs: ForcedAvatarInputs): ForcedAvatarChoice | null {
  const { address, contractInfo, skipOwnNuvelaCheck } = inputs;
  const ownAccounts = useOwnNuvelaAccounts();
  const check = useServiceAddressCheck(address);
  const found = useContractInfo(contractInfo === undefined ? address : null);
  return chooseForcedAvatar({
    ...inputs,
    check,
    isOwnAccount: !skipOwnNuvelaCheck && !!address && ownAccounts.has(address),
    kind: (contractInfo ?? found)?.kind,
  });
}

const proven = (type: ForcedAvatarType): ForcedAvatarChoice => ({ type, proven: true });

interface Evidence {
  check: ServiceAddressCheck | null;
  isOwnAccount: boolean;
  kind: ContractInfo['kind'];
  isCashbackOp?: boolean;
}

/** The first reason decides. */
export function chooseForcedAvatar(evidence: Evidence): ForcedAvatarChoice | null {
  const { check, isOwnAccount, isCashbackOp, kind } = evidence;

  if (check?.found && check.service) return proven(check.service);
  if (isOwnAccount) return proven('nuvela');
  // Anybody can run the same code.
  if (kind === 'dedust-vault') return { type: 'dedust', proven: false };
  return isCashbackOp ? { type: 'cashback', proven: false } : null;
}

/** The card service, where one of the instructions acts on an account of the user's own there. */
export function useCardService(instructions: readonly ParsedSolanaInstruction[]): ForcedAvatarChoice | undefined {
  const ownAccounts = useOwnNuvelaAccounts();
  const isOwn = instructions.some((instruction) => ownAccounts.has(instructionFields(instruction).card ?? ''));
  return isOwn ? proven('nuvela') : undefined;
}
