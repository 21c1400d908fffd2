import type { Cell } from './cell/Cell';

/** The first 32 bits of a message body. */
export const OperationType = {
  NuvelaAccountTopUp: 0x59da2019,
  NuvelaAccountLimitsChange: 0x2bc69c40,
} as const;

/** Amounts are in nanotons. */
export type SupportedMessage =
  | { type: 'nuvela::account::top_up'; amount: bigint }
  | { type: 'nuvela::account::limits_change'; data: { onetime: bigint; daily: bigint; monthly: bigint } };

/** Null for an operation that the app doesn't know. Raises when a known one lacks its fields. */
export function parseMessageBody(body: Cell): SupportedMessage | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  switch (slice.loadUint(32)) {
    case OperationType.NuvelaAccountTopUp:
      return { type: 'nuvela::account::top_up', amount: slice.skip(64).loadCoins() };
    case OperationType.NuvelaAccountLimitsChange: {
      slice.skip(64);
      const [onetime, daily, monthly] = [slice.loadCoins(), slice.loadCoins(), slice.loadCoins()];
      return { type: 'nuvela::account::limits_change', data: { onetime, daily, monthly } };
    }
    default:
      return null;
  }
}
