import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { buildPages, pageNames } from './bundle';
import { root } from './run';
import { listen, type Served, sendFile } from './serve';

async function documentFor(name: string): Promise<string> {
  const html = await readFile(join(root, 'public/index.html'), 'utf8');
  return html
    .replace('<html ', `<html data-page="${name}" `)
    .replace('<title>Quillon', `<title>${name}`)
    .replace('</body>', `<script src="/${name}/pages.js"></script></body>`);
}

async function serve(port: number, bundleFor: (name: string) => Promise<string>): Promise<Served> {
  const names = new Set(await pageNames());
  const folders = new Map<string, string>();

  return listen(port, async (request, response) => {
    const path = decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname);
    const [name = '', file] = path.slice(1).split('/');
    if (names.has(name) && !file) {
      folders.set(name, await bundleFor(name));
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' });
      response.end(await documentFor(name));
      return;
    }
    const own = folders.get(name);
    if (own && (await sendFile(own, `${file}`, response))) return;
    for (const folder of new Set(folders.values())) if (await sendFile(folder, path, response)) return;
    response.writeHead(404).end();
  });
}

/** Every test page under its name, from one bundle that is made when the first is asked for. */
export function servePages({ isDevelopment = false } = {}): Promise<Served> {
  let shared: Promise<string> | undefined;
  let last: Promise<unknown> = Promise.resolve();
  const alone = new Map<string, Promise<string>>();

  return serve(0, async (name) => {
    shared ??= pageNames().then((names) => buildPages(names, isDevelopment));
    return shared.catch(() => {
      // One page that doesn't build must not take the others down.
      const own = alone.get(name) ?? last.catch(() => {}).then(() => buildPages([name], isDevelopment));
      alone.set(name, own);
      last = own;
      return own;
    });
  });
}

/** One test page to look at while it is being written: a reload takes up what changed. */
export function servePage(name: string, port: number): Promise<Served> {
  let last: Promise<string> = Promise.resolve('');
  return serve(port, () => {
    last = last.catch(() => '').then(() => buildPages([name]));
    return last;
  });
}
