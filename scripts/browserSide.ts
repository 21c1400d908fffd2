import { existsSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { fileURLToPath } from 'node:url';

// Lets a script run the app's browser side: `thing.web.ts` comes before `thing.ts`. Import what is to run so after this
// file, with `await import`.
const src = new URL('../src/', import.meta.url).href;
registerHooks({
  resolve(specifier, context, next) {
    const url = specifier.startsWith('@/')
      ? src + specifier.slice(2)
      : specifier.startsWith('.') && context.parentURL?.startsWith(src)
        ? new URL(specifier, context.parentURL).href
        : '';
    return next(url && existsSync(fileURLToPath(`${url}.web.ts`)) ? `${url}.web.ts` : specifier, context);
  },
});
Object.assign(globalThis, { __DEV__: false });
process.env.EXPO_OS = 'web';
