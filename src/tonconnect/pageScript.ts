// Scripts are written as text: on phones a function has no source.

/** The kinds of record that a page and the app exchange, as JSON text. */
export const WebViewBridgeMessageType = {
  invokeRnFunc: 'invokeRnFunc',
  functionResponse: 'functionResponse',
  event: 'event',
} as const;

/** The one way for a value into a script's text: a literal that can end neither its line nor a script element. */
export const toScriptLiteral = (value: unknown): string =>
  (JSON.stringify(value) ?? 'undefined').replace(
    /[<\u2028\u2029]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

/** The script that hands `value` to the page, as the data of a message event. */
export const getInjectableJSMessage = (value: unknown): string =>
  `window.dispatchEvent(new MessageEvent('message', { data: ${toScriptLiteral(value)} })); true;`;

/**
 * The script that gives a page `quillon.tonconnect`: the data of `api`, and for each of its functions one that asks the
 * app. A second run keeps open calls and listeners.
 *
 * A trusted message event came through `postMessage`, which any embedded frame can call. The app's own are dispatched.
 */
export function objectToInjection(api: object, timeoutMs?: number | null): string {
  const names = Object.entries(api).flatMap(([name, member]) => (typeof member === 'function' ? [name] : []));
  return `(function () {
  'use strict';
  if (!window.quillon || !window.rnPromises) {
    var timeoutMs = ${toScriptLiteral(timeoutMs ?? 0)};
    var calls = (window.rnPromises = Object.create(null));
    window.rnEventListeners = [];

    window.invokeRnFunc = function (name, args, resolve, reject) {
      var id = btoa(String(Math.random())).slice(0, 12);
      var timer = timeoutMs && setTimeout(function () {
        delete calls[id];
        reject(new Error('bridge timeout for function with name: ' + name));
      }, timeoutMs);
      calls[id] = { resolve: resolve, reject: reject, timer: timer };
      window.ReactNativeWebView.postMessage(
        JSON.stringify({ type: '${WebViewBridgeMessageType.invokeRnFunc}', invocationId: id, name: name, args: args })
      );
    };

    window.addEventListener('message', function (event) {
      if (event.isTrusted) return;
      var message;
      try {
        message = JSON.parse(event.data);
      } catch (_) {}
      if (!message) return;

      if (message.type === '${WebViewBridgeMessageType.functionResponse}') {
        var call = calls[message.invocationId];
        if (!call) return;
        delete calls[message.invocationId];
        if (call.timer) clearTimeout(call.timer);
        if (message.status === 'fulfilled') call.resolve(message.data);
        else call.reject(new Error(message.data));
      } else if (message.type === '${WebViewBridgeMessageType.event}') {
        window.rnEventListeners.slice().forEach(function (listener) {
          try {
            listener(message.event);
          } catch (_) {}
        });
      }
    });
  }

  var api = ${toScriptLiteral(api)};
  ${toScriptLiteral(names)}.forEach(function (name) {
    api[name] = function () {
      var args = Array.prototype.slice.call(arguments);
      return new Promise(function (resolve, reject) {
        window.invokeRnFunc(name, args, resolve, reject);
      });
    };
  });
  api.listen = function (listener) {
    window.rnEventListeners.push(listener);
    return function () {
      var index = window.rnEventListeners.indexOf(listener);
      if (index >= 0) window.rnEventListeners.splice(index, 1);
    };
  };
  window.quillon = { tonconnect: api };
})(); true;`;
}
