import { strictly } from '@/platform/pageView/scripts';
import { toScriptLiteral } from '@/tonconnect/pageScript';

// Interfaces are written as text: on phones a function has no source. Values enter through `toScriptLiteral` alone.

/** The script that gives a page one frozen global. `body` returns its members, and may call `post(name, args, id)`. */
export const defineGlobal = (name: string, body: string): string =>
  strictly(`function post(name, args, id) {
  window.ReactNativeWebView.postMessage(JSON.stringify({ id: id, data: { name: name, args: args } }));
}
window[${toScriptLiteral(name)}] = Object.freeze((function () {${body}
})());`);
