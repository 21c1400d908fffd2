import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import { fromNano } from '@/ton/coins';
import { isCall, readComment } from '@/ton/comment';
import { type MessageBody, parseMessageBody, type SupportedMessage } from '@/ton/messageBody';
import { getLiquidStakingAddress } from '../parties/knownPools';

/** The keys of all texts that say what a message does. */
export const operationKeys = [
  'known.deposit',
  'known.depositOk',
  'known.withdraw',
  'known.withdrawAll',
  'known.withdrawCompleted',
  'known.withdrawLiquid',
  'known.cashback',
  'known.burn',
  'known.tokenSent',
  'known.tokenReceived',
  'known.nuvela.accountTopUp',
  'known.nuvela.accountJettonTopUp',
  'known.nuvela.accountLimitsChange',
  'tx.tokenTransfer',
  'common.airdrop',
] as const;

/** What a message does, as the key of a text and the values of its slots. */
export interface OperationText {
  res: (typeof operationKeys)[number];
  options?: Record<string, string>;
}

interface OperationItem {
  kind: 'ton' | 'token';
  /** Smallest units, as decimal text. */
  amount: string;
}

/** What is shown of one message. */
export interface Operation {
  /** The other party, in friendly form: for a jetton its recipient or sender, not the jetton wallet. */
  address: string;
  /** The token, if there is one, stands before the TON. */
  items: OperationItem[];
  comment?: string;
  /** The tokens came with a call: their recipient acts on it, as a pool does that swaps them. */
  hasCall?: true;
  op?: OperationText;
}

function formatSupportedBody(message: SupportedMessage): OperationText | null {
  switch (message.type) {
    case 'veskar-staking::deposit':
      return { res: 'known.deposit' };
    case 'deposit::ok':
      return { res: 'known.depositOk' };
    case 'withdraw':
      return message.data.stake === 0n
        ? { res: 'known.withdrawAll' }
        : { res: 'known.withdraw', options: { coins: fromNano(message.data.stake) } };
    case 'withdraw::ok':
      return { res: 'known.withdrawAll' };
    case 'withdraw::delayed':
      return null;
    case 'jetton::excesses':
      return { res: 'known.cashback' };
    case 'jetton::transfer':
      return { res: 'known.tokenSent' };
    case 'jetton::transfer_notification':
      return { res: 'known.tokenReceived' };
    case 'nuvela::account::top_up':
      return { res: 'known.nuvela.accountTopUp', options: { amount: fromNano(message.amount) } };
    case 'nuvela::account::limits_change': {
      const limits = Object.entries(message.data).filter(([, limit]) => limit > 0n);
      const options = Object.fromEntries(limits.map(([name, limit]) => [name, fromNano(limit)]));
      return { res: 'known.nuvela.accountLimitsChange', options };
    }
  }
}

interface MessageToResolve {
  /** Where the message goes, or where an incoming one came from. */
  account: Address;
  /** In nanotons. */
  amount: bigint;
  body: MessageBody | null;
}

export function resolveOperation({ account, amount, body }: MessageToResolve, testOnly: boolean): Operation {
  const ton: OperationItem = { kind: 'ton', amount: amount.toString() };
  const plain: Operation = { address: account.toString({ testOnly }), items: [ton] };
  if (body?.type === 'comment') return { ...plain, comment: body.comment };
  const message = body && parseMessageBody(body.cell);
  if (!message) return plain;

  const ofToken = (party: Address, token: { amount: bigint; forwardPayload: Cell | null }, op: OperationText) => {
    const payload = token.forwardPayload;
    const comment = payload && readComment(payload);
    const items: OperationItem[] = [{ kind: 'token', amount: token.amount.toString() }, ton];
    const told = { ...(comment && { comment }), ...(payload && isCall(payload) && { hasCall: true as const }) };
    return { address: party.toString({ testOnly }), items, ...told, op };
  };
  if (message.type === 'jetton::transfer') {
    return ofToken(message.data.destination, message.data, { res: 'tx.tokenTransfer' });
  }
  if (message.type === 'jetton::transfer_notification') {
    const { sender } = message.data;
    return ofToken(sender ?? account, message.data, { res: sender ? 'known.tokenReceived' : 'common.airdrop' });
  }

  const op = formatSupportedBody(message);
  if (op?.res === 'known.withdraw' && getLiquidStakingAddress(testOnly).equals(account)) {
    return { ...plain, op: { res: 'known.withdrawLiquid' } };
  }
  return op ? { ...plain, op } : plain;
}
