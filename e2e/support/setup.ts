import { buildWeb } from '../../scripts/bundle';
import { serveApp } from '../../scripts/serve';
import { servePages } from '../../scripts/servePages';

/** Servers for all workers. What they serve is built when a test first asks for it. */
export default async function setup() {
  let web: Promise<string> | undefined;
  const servers = await Promise.all([
    serveApp(() => {
      web ??= buildWeb();
      return web;
    }),
    servePages(),
  ]);
  [process.env.APP_URL, process.env.PAGES_URL] = servers.map((server) => server.url);
  return async () => {
    await Promise.all(servers.map((server) => server.close()));
  };
}
