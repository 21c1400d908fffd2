import type { SolanaPayRequest } from '@/solana/payLink';
import type { Address, FriendlyAddress } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { SearchParams } from './campaign';
import type { DeepLinkType } from './linkForms';

/** What is wrong with a link of a known form. */
export const ResolveUrlError = {
  InvalidAddress: 'InvalidAddress',
  InvalidPayload: 'InvalidPayload',
  InvalidStateInit: 'InvalidStateInit',
  InvalidJetton: 'InvalidJetton',
  InvalidAmount: 'InvalidAmount',
  InvalidJettonFee: 'InvalidJettonFee',
  InvalidJettonForward: 'InvalidJettonForward',
  InvalidJettonAmounts: 'InvalidJettonAmounts',
  InvalidInappUrl: 'InvalidInappUrl',
  InvalidExternalUrl: 'InvalidExternalUrl',
  InvalidNuvelaPath: 'InvalidNuvelaPath',
  InvalidSolanaTransferUrl: 'InvalidSolanaTransferUrl',
  InvalidExpiresAt: 'InvalidExpiresAt',
  InvalidRequest: 'InvalidRequest',
} as const;
export type ResolveUrlError = (typeof ResolveUrlError)[keyof typeof ResolveUrlError];

interface ToDomain {
  /** Ends in ".ton". */
  domain: string;
}

interface Request {
  comment: string | null;
  payload: Cell | null;
  /** Unix seconds. */
  expiresAt?: number;
}

interface OfTon extends Request {
  /** In nanotons. */
  amount: bigint | null;
  stateInit: Cell | null;
}

interface OfJetton extends Request {
  jettonMaster: Address;
  /** The jetton's smallest units times 10^9, whatever its decimals. */
  amount: bigint | null;
  /** These two are in nanotons. */
  feeAmount: bigint | null;
  forwardAmount: bigint | null;
}

/** What each kind of link says. */
interface Kinds extends Record<DeepLinkType, { query: SearchParams }> {
  transaction: FriendlyAddress & OfTon;
  'jetton-transaction': FriendlyAddress & OfJetton;
  'domain-transfer': ToDomain & OfTon;
  'domain-jetton-transfer': ToDomain & OfJetton;
  connect: { session: string; endpoint: string | null };
  /** The query holds `r`, `v` and `id`, and whatever else the link does. */
  tonconnect: { query: SearchParams };
  /** `from` is the web app's session, `to` the wallet, `message` the sealed request in Base64. */
  'tonconnect-request': { query: { validUntil: number; from: string; to: string; message: string } };
  install: { url: string; customTitle: string | null; customImage: { url: string; blurhash: string } | null };
  tx: { address: string; lt: string; hash: string };
  'in-app-url': { url: string };
  'external-url': { url: string };
  'changelly-transaction': { transactionId: string; address: string };
  'nuvela-transactions': { query: SearchParams };
  'nuvela-path': { path: string; query: SearchParams };
  'nuvela-invite': { inviteId: string };
  'nuvela-invitation': { invitationId: string };
  'solana-transfer': { request: SolanaPayRequest };
  error: { error: ResolveUrlError };
}

export type LinkKind = keyof Kinds;

/** A link that the app knows; of any kind, or of those named. */
export type ResolvedUrl<Kind extends LinkKind = LinkKind> = { [Each in Kind]: { type: Each } & Kinds[Each] }[Kind];

export type TransferKind = 'transaction' | 'jetton-transaction' | 'domain-transfer' | 'domain-jetton-transfer';
