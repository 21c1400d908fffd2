// Takes from the global scope that it runs in what the phones' engine lacks. Seen on Hermes 260318099.0.2.
{
  const typedArray = Object.getPrototypeOf(Uint8Array.prototype);
  const lacking = [
    [globalThis, 'WebAssembly', 'SharedArrayBuffer'],
    [Array, 'fromAsync'],
    [Array.prototype, 'toSorted'],
    [typedArray, 'with', 'toSorted', 'toReversed'],
    [Uint8Array, 'fromBase64', 'fromHex'],
    [Uint8Array.prototype, 'toBase64', 'toHex'],
    [ArrayBuffer.prototype, 'transfer', 'resize'],
    [RegExp, 'escape'],
    [Intl, 'PluralRules'],
  ];
  for (const [owner, ...names] of lacking) for (const name of names) delete owner[name];
  Object.defineProperty(globalThis, 'navigator', {
    value: { product: 'ReactNative' },
    configurable: true,
    writable: true,
  });
}
