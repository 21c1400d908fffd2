import { isCorrection, type Life, type LifeEvent, nextLife, rowOf } from './transferLife';

/**
 * What became of a payment that is no screen's business any more. The stored transfer keeps it as `unread`, and bars
 * nothing then. It is told again after each start, until the user has heard it.
 */
export interface TransferNews<Payment, Outcome> {
  /** What its pending record shows. The notice names it by that: another payment may be on the screen by now. */
  payment: Payment;
  outcome: Outcome;
  /** The user was told that it failed, or can be sent again, and has to read that it went through after all. */
  isCorrection?: boolean;
  /** Stands on what isn't the last word. */
  final?: Promise<{ status: string }>;
  /** The user has read it. */
  heard(): void;
}

type Told<Word> = Pick<TransferNews<unknown, Word>, 'outcome' | 'isCorrection' | 'heard'>;

/** A transfer in the running app. */
export interface Living<Word> {
  life: Life<Word>;
}

/** What the chains do in ways of their own. */
interface Chain<Transfer, Word, News> {
  /** What the device keeps of it has changed. */
  save(transfer: Transfer): void;
  /** Its row has to say something else. */
  showRow(transfer: Transfer): void;
  newsOf(transfer: Transfer, told: Told<Word>): News;
  /** Whoever waited for the transfer says this, so that it is no news. */
  isAnswer?(word: Word, before: Life<Word>): boolean;
}

/** Takes the transfers of one chain through their lives, and has the user told. */
export function createLives<Transfer extends Living<Word>, Word, News>(chain: Chain<Transfer, Word, News>) {
  let untold: { transfer: Transfer; news: News }[] = [];
  let listener: ((news: News) => void) | undefined;

  /** If the answer to its sender says what there is to read, gives what to call once the user has. */
  function happen(transfer: Transfer, event: LifeEvent<Word>): (() => void) | undefined {
    const before = transfer.life;
    const life = nextLife(before, event);
    if (life === before) return undefined;
    transfer.life = life;
    chain.save(transfer);
    if (JSON.stringify(rowOf(life)) !== JSON.stringify(rowOf(before))) chain.showRow(transfer);

    const { unread } = life;
    if (!unread || unread === before.unread) return undefined;
    if (chain.isAnswer?.(unread, before)) return reading(transfer, unread);
    tell(transfer);
    return undefined;
  }

  const reading = (transfer: Transfer, word: Word) => () => void happen(transfer, { type: 'read', word });

  /** Has the user told what they have to read of it. */
  function tell(transfer: Transfer): void {
    const { life } = transfer;
    const { unread: outcome } = life;
    if (!outcome) return;
    const heard = reading(transfer, outcome);
    const news = chain.newsOf(transfer, { outcome, isCorrection: isCorrection(life), heard });
    if (listener) listener(news);
    else untold.push({ transfer, news });
  }

  return {
    happen,
    tell,

    /** `dismissed` aborts when the user closes its screen. They may think it cancelled, and pay again. */
    followScreen(transfer: Transfer, dismissed?: AbortSignal): void {
      const close = () => void happen(transfer, { type: 'screenClosed' });
      if (dismissed?.aborted) close();
      else dismissed?.addEventListener('abort', close, { once: true });
    },

    /** Nothing is told of it any more. */
    drop(transfer: Transfer): void {
      happen(transfer, { type: 'dropped' });
      untold = untold.filter((one) => one.transfer !== transfer);
    },

    /** One listens at a time. News wait while nobody does. Gives the end of listening. */
    listen(next: (news: News) => void): () => void {
      listener = next;
      for (const { news } of untold.splice(0)) next(news);
      return () => {
        if (listener === next) listener = undefined;
      };
    },
  };
}
