import { servePages } from '../scripts/servePages';

/** One server for all workers; what it serves is built when a test first asks for it. */
export default async function setup() {
  const pages = await servePages();
  process.env.PAGES_URL = pages.url;
  return () => pages.close();
}
