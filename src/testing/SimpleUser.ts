import type { BackoffClock } from '@/core/calls/backoff';

/** The app on its simulated phone. */
interface Phone {
  clock: BackoffClock & { now(): number };
  pass(seconds: number): Promise<void>;
  app: { signal: AbortSignal; end(): void };
  restart(): void;
}

/** Reads what the app says, opens it again when its process has ended, and decides by chance. */
export abstract class SimpleUser<Rig extends Phone> {
  readonly counts: Record<string, number> = {};
  protected readonly wrong: string[] = [];
  protected isLocked = false;
  /** Alerts on the screen. */
  protected unread = 0;
  protected openedAt = 0;

  constructor(
    protected readonly rig: Rig,
    protected readonly random: () => number,
  ) {}

  /** Has the news read, for as long as this process lives. */
  protected abstract listen(signal: AbortSignal): void;

  protected open(): void {
    const { rig } = this;
    const { signal } = rig.app;
    this.openedAt = rig.clock.now();
    this.listen(signal);
    signal.addEventListener('abort', async () => {
      await rig.clock.wait(this.oneOf([1000, 20_000, 400_000]));
      rig.restart();
      this.open();
    });
  }

  /** Ends when the user has read what is on the screen. False when the process has ended, or the alert is gone. */
  protected async reads(signal: AbortSignal, final?: Promise<{ status: string }>): Promise<boolean> {
    let isUntrue = false;
    void final?.then(({ status }) => (isUntrue = status === 'sent'));
    this.unread++;
    do await this.rig.clock.wait(1000);
    while (this.isLocked && !signal.aborted && !isUntrue);
    this.unread--;
    return !signal.aborted && !isUntrue;
  }

  /** What was read isn't told again. */
  protected async expectNoNews(): Promise<void> {
    const heard = this.counts.news;
    this.rig.app.end();
    await this.rig.pass(600);
    if (this.counts.news !== heard) this.wrong.push('News that were read are told again');
  }

  protected oneOf<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.random() * items.length)]!;
  }

  protected upTo(most: number): number {
    return 1 + Math.floor(this.random() * most);
  }

  protected count(name: string): void {
    this.counts[name] = (this.counts[name] ?? 0) + 1;
  }
}
