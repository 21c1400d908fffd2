import type { Socket, SocketDevice } from '@/sync/sockets/SocketLine';

/** A socket whose server is the test. */
export class FakeSocket implements Socket {
  onopen: ((event: Event) => void) | null = null;
  onclose: ((event: CloseEvent) => void) | null = null;
  onmessage: ((event: MessageEvent) => void) | null = null;
  onerror: ((event: Event) => void) | null = null;
  readonly sent: unknown[] = [];
  isClosed = false;

  constructor(readonly url: string) {}

  send(data: unknown): void {
    this.sent.push(data);
  }

  /** By either side. */
  close(): void {
    this.isClosed = true;
    this.onclose?.({ code: 1006 } as CloseEvent);
  }

  accept(): void {
    this.onopen?.({} as Event);
  }

  deliver(data: unknown): void {
    this.onmessage?.({ data } as MessageEvent);
  }
}

/** For tests with fake timers: surroundings whose dice always show the same, and the sockets opened in them. */
export function fakeSockets(random: number) {
  const sockets: FakeSocket[] = [];
  const surroundings: SocketDevice = {
    openSocket: (url) => sockets[sockets.push(new FakeSocket(url)) - 1]!,
    after(milliseconds, run) {
      const timer = setTimeout(run, milliseconds);
      return () => clearTimeout(timer);
    },
    random: () => random,
  };
  return { sockets, surroundings };
}
