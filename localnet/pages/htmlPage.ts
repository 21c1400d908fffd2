import { readFileSync } from 'node:fs';
import { Reply } from '../service';

export interface HtmlPage {
  /** Plain text. */
  title: string;
  /** HTML, as it stands: pass whatever came from outside through `escapeHtml` or `scriptValue`. */
  body: string;
  /** CSS, after the few rules that all pages share. */
  style?: string;
  /** False for a page as the web has them: the wallet's web version shows it, and can't talk to it. */
  hasBootstrap?: boolean;
}

const bootstrap = readFileSync(new URL('./bootstrap.js', import.meta.url), 'utf8');

/** Every HTML page of the local network. Its bootstrap does nothing outside a frame. */
export function htmlPage({ title, body, style = '', hasBootstrap = true }: HtmlPage): Reply {
  const html = `<!doctype html>${hasBootstrap ? `<script>${bootstrap}</script>` : ''}
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<style>${sharedStyle}${style}</style>
<body>${body}`;
  return new Reply(200, html, { 'Content-Type': 'text/html; charset=utf-8' });
}

export const escapeHtml = (text: string): string => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** A value as a literal inside a `<script>`. */
export const scriptValue = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');

const sharedStyle = `
  :root { color-scheme: light dark }
  body { margin: 0 auto; max-width: 640px; padding: 0 16px 32px; font: 17px/24px system-ui, sans-serif }
  h2 { margin: 24px 0 4px; font-size: 20px }
  p { margin: 0; overflow-wrap: anywhere }
  @media (prefers-color-scheme: dark) { body { background: black } }
`;
