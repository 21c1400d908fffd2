import { io, type Socket } from 'socket.io-client';
import { logger } from '@/core/log';
import { settings } from '@/core/settings';

export const SOCKET_URL = settings.CHAT_URL;
export const SOCKET_STAGE_URL = settings.CHAT_STAGE_URL;

const { log, warn } = logger('ai-chat-socket');

export interface ChatCredentials {
  isTestnet: boolean;
  /** The card service's. */
  token: string;
  walletAddress: string;
}

/** A connection to the chat service that isn't open yet. */
export function createAIChatSocket(
  { isTestnet, token, walletAddress }: ChatCredentials,
  url = isTestnet ? SOCKET_STAGE_URL : SOCKET_URL,
): Socket {
  const socket = io(url, {
    transports: ['websocket', 'polling'],
    // Without it the list is no fallback: the first is tried again and again.
    tryAllTransports: true,
    withCredentials: true,
    reconnectionAttempts: 5,
    reconnectionDelay: 1000,
    timeout: 20_000,
    autoConnect: false,
    forceNew: true,
    auth: { walletAddress, token },
  });
  log(`Created for ${url}`);
  socket.on('connect', () => log('Connected'));
  socket.on('connect_error', ({ message }) => warn(`Connection error: ${message}`));
  socket.on('disconnect', (reason) => {
    // What was emitted into a line that had died unnoticed would reach the service before the next session.
    socket.sendBuffer = [];
    log(`Disconnected: ${reason}`);
  });
  return socket;
}
