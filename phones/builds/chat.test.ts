/*
 * Starts each platform's bundle, calls the chat's own client from inside it, and expects the
 * native WebSocketModule to be asked for the chat server's address.
 */
import { expect, test } from 'vitest';
import type * as Connecting from '@/screens/chat/data/createAIChatSocket';
import { release } from './release';
import { startBundle } from './startBundle';

test.each(['android', 'ios'] as const)(
  "the chat's client in the bundle for %s opens the phone's socket",
  async (platform) => {
    const opened: string[] = [];
    // Only notes the address, so no socket opens.
    const WebSocketModule = { connect: (url: string) => opened.push(url) };
    const app = await startBundle(platform, { modules: { WebSocketModule } });
    await app.shows('Get a new wallet');
    const { createAIChatSocket } = app.exported<typeof Connecting>('createAIChatSocket');
    createAIChatSocket({ isTestnet: false, token: 'secret', walletAddress: 'mine' }).connect();
    await app.until(() =>
      expect(opened).toContain(`${release.CHAT_URL.replace('http', 'ws')}/socket.io/?EIO=4&transport=websocket`),
    );
  },
);
