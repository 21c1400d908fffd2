/*
 * A small HTTP server for this machine, on which the servers of the web build and of the test
 * pages rest. `listen` owns the socket and turns a rejected answer into a 500; `sendFile` answers
 * from a folder or reports false, and then the response is still untouched, so that a caller can
 * try another folder or send a 404.
 */
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, resolve, sep } from 'node:path';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

export interface Served {
  url: string;
  close(): Promise<void>;
}

/** Answers on this machine only. Port 0 takes a free one. */
export async function listen(
  port: number,
  answer: (request: IncomingMessage, response: ServerResponse) => Promise<void>,
): Promise<Served> {
  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      response.writeHead(500, { 'content-type': 'text/plain; charset=utf-8' });
      response.end(error instanceof Error ? error.message : String(error));
    });
  });
  // A port that is taken raises `error` instead of calling back, so the promise rejects rather
  // than waiting forever.
  await new Promise<void>((done, failed) => {
    server.once('error', failed).listen(port, '127.0.0.1', done);
  });
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((done) => {
        server.close(() => done());
        // `close` alone waits for open connections, and a browser may hold one for long.
        server.closeAllConnections();
      }),
  };
}

/** Sends a file of the folder; false when there is none under that path. */
export async function sendFile(folder: string, path: string, response: ServerResponse): Promise<boolean> {
  const file = resolve(folder, `.${sep}${path}`);
  // Keeps paths with `..` inside the folder. The separator matters: without it, `/x/dist2/a` would
  // pass for `/x/dist`. The path `/` gives the folder itself and is refused too, which is how
  // `serveApp` comes to send `index.html` for it.
  if (!file.startsWith(resolve(folder) + sep)) return false;
  const body = await readFile(file).catch(() => null);
  if (!body) return false;
  response.writeHead(200, { 'content-type': types[extname(file)] ?? 'application/octet-stream' });
  response.end(body);
  return true;
}

/** Serves a web build: its files, and the app itself under every other path, so that deep links open it. */
export function serveApp(build: () => Promise<string>, port = 0): Promise<Served> {
  return listen(port, async (request, response) => {
    // Asked at each request, so `build` decides itself whether to build again or give the same
    // folder.
    const folder = await build();
    const path = decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname);
    if (await sendFile(folder, path, response)) return;
    // A missing `/a.png` gets a 404 and not the app's HTML, while `/a/b` has no ending and opens
    // the app.
    if (extname(path) || !(await sendFile(folder, 'index.html', response))) response.writeHead(404).end();
  });
}
