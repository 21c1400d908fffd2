import { expect, test } from './support/localnet';
import { letMonkeyPlay } from './support/monkey';

// `npm run bench monkey` plays for longer, and with any seed.
for (const seed of [1, 2]) {
  test(`whoever doesn't know the passcode breaks nothing and spends nothing (seed ${seed})`, async ({
    localnet,
    openPage,
  }) => {
    test.setTimeout(300_000);
    const { fault, lastSteps } = await letMonkeyPlay({ localnet, openPage, seed, count: 150 });
    expect(fault && [...lastSteps, fault].join('\n')).toBeNull();
  });
}
