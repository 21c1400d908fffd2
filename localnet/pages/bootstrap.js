// Lets the web version of the wallet do with this page what a phone does with any: run a script before the page's own,
// hear its messages and judge its moves. The other end is `src/platform/pageView/PageFrame.ts`.
(() => {
  // Above a frame that a page has embedded stands more than the wallet.
  if (window === top || new Set(location.ancestorOrigins ?? []).size > 1) return;

  // The rest of the page is read as text, and waits there.
  document.write('<plaintext hidden>');
  const { port1: port, port2 } = new MessageChannel();
  const tell = (word) => port.postMessage(word);
  // biome-ignore lint/security/noGlobalEval: running the wallet's scripts is the job
  const run = eval;
  parent.postMessage({ quillonPage: location.href }, '*', [port2]);

  addEventListener('DOMContentLoaded', () => {
    port.onmessage = ({ data }) => {
      port.onmessage = ({ data }) => run(data);
      begin(data);
    };
  });

  function begin(script) {
    const page = document.querySelector('plaintext').textContent;
    // This drops the window's listeners.
    document.open();
    window.ReactNativeWebView = { postMessage: (text) => tell({ kind: 'message', text: String(text) }) };
    addEventListener('load', () => tell({ kind: 'loaded' }));
    passEscapeOn();
    askBeforeMoves();
    try {
      run(script);
    } finally {
      document.write(`<!doctype html>${page}`);
      document.close();
    }
  }

  function passEscapeOn() {
    addEventListener('keydown', ({ key, target, defaultPrevented }) => {
      if (key !== 'Escape' || defaultPrevented) return;
      // A phone first puts its keyboard away.
      if (target.matches?.('input, textarea')) target.blur();
      else tell({ kind: 'escape' });
    });
  }

  function askBeforeMoves() {
    window.navigation?.addEventListener('navigate', (event) => {
      const { destination, navigationType, formData } = event;
      if (destination.sameDocument) return;
      const move = { address: destination.url, replaces: navigationType !== 'push' };
      // Made again by the wallet, a POST would be a GET.
      const isOwnForm = formData && new URL(destination.url).origin === location.origin;
      if (navigationType === 'reload' || isOwnForm) return tell({ kind: 'leaving', ...move });
      event.preventDefault();
      tell({ kind: 'ask', ...move });
    });
    window.navigation?.addEventListener('currententrychange', ({ navigationType }) => {
      if (navigationType) tell({ kind: 'moved', address: location.href, replaces: navigationType !== 'push' });
    });

    // There is one window, and the wallet keeps its history.
    const stayInFrame = ({ target }) => target.closest?.('a[target], form[target]')?.removeAttribute('target');
    addEventListener('click', stayInFrame, true);
    addEventListener('submit', stayInFrame, true);
    window.open = (address) => {
      if (address) location.assign(address);
      return null;
    };
    history.go = (by = 0) => tell({ kind: 'step', by });
    history.back = () => history.go(-1);
    history.forward = () => history.go(1);
  }
})();
