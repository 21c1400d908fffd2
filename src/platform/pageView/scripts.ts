import type { PageFailure, PageScript } from './types';

/** Null for whatever is no http or https address. */
export function webOriginOf(address: string): string | null {
  try {
    const { protocol, origin } = new URL(address);
    return protocol === 'https:' || protocol === 'http:' ? origin : null;
  } catch {
    return null;
  }
}

export const unsupportedAddress: PageFailure = { code: -10, description: 'unsupported address' };

/**
 * A page can replace whatever a script calls, and would read the source of a sloppy caller from there, secrets and all.
 * A strict one isn't handed out.
 */
export const strictly = (script: string): string => `(function () {\n'use strict';\n${script}\n})();\n`;

/** `location.origin` is among the few things that a page can't replace. */
export const isAt = (origin: string): string => `location.origin === ${JSON.stringify(origin)}`;

export const joinScripts = (scripts: readonly PageScript[]): string =>
  scripts.map(({ text, origin }) => (origin === undefined ? '' : `if (${isAt(origin)}) `) + strictly(text)).join('');
