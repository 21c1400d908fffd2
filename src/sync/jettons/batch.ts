import { log } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { lastBlock } from '../blocks/lastBlock';

const WINDOW_MS = 1000;

interface BatchOptions<Request, Answer> {
  /** For developers' notes. */
  name: string;
  /** A batch of so many requests doesn't wait for more. */
  limit: number;
  /** Gives null for a definite no. What fails raises, for its own askers alone. */
  read: (request: Request, network: Network, block: number) => Promise<Answer>;
}

/** For queries of batched answers. The service may hear of a token later, so a no is asked again when it has got old. */
export const whileNo = {
  staleTime: ({ state }: { state: { data: unknown } }) => (state.data === null ? 3_600_000 : Number.POSITIVE_INFINITY),
  refetchOnMount: true,
};

interface Batch<Request, Answer> {
  answers: Map<Request, Promise<Answer>>;
  /** Known as soon as it is this batch's turn. */
  block: Promise<number>;
  close: () => void;
}

/**
 * Collects the requests of a second and reads them together, all at one block. A text that is asked for twice is read
 * once. One batch runs at a time, of whatever kind and network.
 */
export function batched<Request, Answer>({ name, limit, read }: BatchOptions<Request, Answer>) {
  const open = new Map<string, Batch<Request, Answer>>();

  function openBatch(network: Network): Batch<Request, Answer> {
    const answers: Batch<Request, Answer>['answers'] = new Map();
    let start: (block: Promise<number>) => void;
    const block = new Promise<number>((resolve) => {
      start = resolve;
    });
    const close = async () => {
      clearTimeout(timer);
      open.delete(networkName(network));
      // Before its turn: a network without blocks must not hold up the other one.
      const newest = lastBlock(network);
      await Promise.allSettled([newest]);
      inTurn(async () => {
        log(`[${name}] reads ${answers.size}`);
        const from = performance.now();
        start(newest);
        await Promise.allSettled(answers.values());
        log(`[${name}] took ${(performance.now() - from).toFixed(1)} ms`);
      });
    };
    const timer = setTimeout(close, WINDOW_MS);
    const batch = { answers, block, close };
    open.set(networkName(network), batch);
    return batch;
  }

  return (request: Request, network: Network): Promise<Answer> => {
    const { answers, block, close } = open.get(networkName(network)) ?? openBatch(network);
    const known = answers.get(request);
    if (known) return known;
    const answer = block.then((seqno) => read(request, network, seqno));
    answers.set(request, answer);
    if (answers.size === limit) close();
    return answer;
  };
}

let turn: Promise<void> = Promise.resolve();

/** Runs the work once all earlier work has ended. It must not fail. */
function inTurn(work: () => Promise<void>): void {
  turn = turn.then(work);
}
