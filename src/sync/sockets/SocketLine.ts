import { type After, after } from '@/core/calls/after';

export type Socket = Pick<WebSocket, 'onopen' | 'onclose' | 'onmessage' | 'onerror' | 'send' | 'close'>;

/** What a watcher needs of the device. Tests bring their own. */
export interface SocketDevice {
  openSocket(url: string): Socket;
  after: After;
  /** From 0 up to, but not including, 1. */
  random(): number;
}

export const device: SocketDevice = {
  openSocket: (url) => new WebSocket(url),
  after,
  random: Math.random,
};

interface Listeners {
  onOpen?(): void;
  /** Frames of bytes are dropped. */
  onText(text: string): void;
  /** Not for a socket that this side has closed. */
  onClose(code: number): void;
  onError?(event: unknown): void;
}

/**
 * What all watchers of a stream stand on: one socket at a time, and one timer for whatever is awaited next, be it the
 * opening, a frame or the next attempt. When to open again is the watcher's own rule.
 */
export class SocketLine {
  readonly url: string;
  readonly #surroundings: SocketDevice;
  #socket: Socket | null = null;
  #cancelTimer = () => {};

  /** `url` may be written with "http" or "https". */
  constructor(url: string, surroundings = device) {
    this.url = url.replace(/^http/, 'ws');
    this.#surroundings = surroundings;
  }

  /** In place of the socket and the timer that there may be. */
  open({ onOpen, onText, onClose, onError }: Listeners): void {
    this.close();
    const socket = this.#surroundings.openSocket(this.url);
    this.#socket = socket;

    // A socket that was replaced has no say any more.
    const whileCurrent =
      <Event>(handle: (event: Event) => unknown) =>
      (event: Event) => {
        if (this.#socket === socket) handle(event);
      };
    socket.onopen = whileCurrent(() => onOpen?.());
    socket.onmessage = whileCurrent(({ data }: MessageEvent) => typeof data === 'string' && onText(data));
    socket.onclose = whileCurrent((event: CloseEvent) => onClose(event?.code));
    socket.onerror = whileCurrent((event) => onError?.(event));
  }

  /** As JSON. Raises when the socket refuses it. */
  send(message: unknown): void {
    this.#socket?.send(JSON.stringify(message));
  }

  /** Ends the socket and the timer. No listener hears of it. */
  close(): void {
    this.#cancelTimer();
    const socket = this.#socket;
    this.#socket = null;
    try {
      socket?.close();
    } catch {
      // It was never open.
    }
  }

  /** In place of the timer that there may be. */
  setTimer(milliseconds: number, run: () => void): void {
    this.#cancelTimer();
    this.#cancelTimer = this.#surroundings.after(milliseconds, run);
  }

  /** Closes, and runs `retry` after a random wait, so that not all phones return to a server at once. Gives the wait. */
  retryWithin(longest: number, retry: () => void): number {
    const wait = Math.floor(this.#surroundings.random() * (longest + 1));
    this.close();
    this.setTimer(wait, retry);
    return wait;
  }
}
