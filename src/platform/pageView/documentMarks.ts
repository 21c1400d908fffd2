import { isAt, joinScripts, strictly } from './scripts';
import type { PageScript } from './types';

// A phone's web view runs a script in whatever page it shows by then. So each document draws a mark and tells it, and
// an answer looks for that mark before it runs.

const mark = 'window.__quillonDocument';
const greeting = 'quillon-document:';

/** Android may run it twice in one document, and a page that comes back from the history doesn't run it again. */
export const markedScript = (scripts: readonly PageScript[]): string =>
  `${strictly(`
var greet = function () { window.ReactNativeWebView.postMessage('${greeting}' + ${mark}); };
if (${mark}) return greet();
Object.defineProperty(window, '__quillonDocument', { value: crypto.getRandomValues(new Uint32Array(4)).join('-') });
window.addEventListener('pageshow', greet);
greet();
${joinScripts(scripts)}`)}true;`;

/** The mark of a greeting, null for any other message. A page may post anything, and the mark goes into a script. */
export const readGreeting = (text: string): string | null =>
  text.startsWith(greeting) ? text.slice(greeting.length).replace(/[^\d-]/g, '') : null;

export const onlyInDocument = (origin: string, documentMark: string, script: string): string =>
  `${strictly(`if (${isAt(origin)} && ${mark} === '${documentMark}') {\n${script}\n}`)}true;`;
