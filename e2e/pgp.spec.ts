/*
 * Carries a recovery phrase from one device to another through the app's two PGP screens. The
 * receiver creates a keypair and shows its public key, the sender encrypts its wallet to that key,
 * and the receiver imports the resulting message. Each text is read from one page and filled into
 * the other, so the steps can't change places: a message made for another key wouldn't open on the
 * receiver.
 */
import { enterPasscode, fillDevice } from './support/device';
import { press } from './support/screen';
import { expect, test } from './support/test';

test('a recovery phrase travels from one device to another', async ({ openPage, openOther }, info) => {
  // The receiver has a wallet of its own already.
  await fillDevice(openOther, {
    wallets: [
      {
        phrase:
          'crouch seek prepare thing glove rookie play cave exchange napkin entire unusual ' +
          'toward used animal course upon company gift vendor wheel cigar page fossil',
      },
    ],
  });

  const receiver = await openOther('app');
  await expect(receiver.getByText('Wallet 1')).toBeVisible();
  await receiver.evaluate(() => testHook.open('PGPImport'));
  await press(receiver, '🔐 Create PGP Keypair');
  await enterPasscode(receiver, '1234');
  const publicKey = await receiver.getByText('-----BEGIN PGP PUBLIC KEY BLOCK').textContent();
  await receiver.screenshot({ path: info.outputPath('publicKey.png') });

  await fillDevice(openPage);
  const sender = await openPage('app');
  await expect(sender.getByText('Wallet 1')).toBeVisible();
  await sender.evaluate(() => testHook.open('PGPExport'));
  await sender.getByRole('textbox').fill(publicKey!);

  // A picture of this screen brings a warning, and takes nothing away.
  await sender.evaluate(() => dispatchEvent(new Event('quillon:screenshot')));
  await expect(sender.getByText("Wow, cool screenshot, but it's not safe")).toBeVisible();
  await press(sender, "OK, I'm taking the risk");
  await press(sender, '🔐 Encrypt');
  await enterPasscode(sender, '1234');
  const message = await sender.getByText('-----BEGIN PGP MESSAGE').textContent();
  await sender.screenshot({ path: info.outputPath('export.png') });

  await receiver.getByRole('textbox').fill(message!);
  await press(receiver, '📥 Import Wallet');
  await enterPasscode(receiver, '1234');
  await expect(receiver.getByText('Wallet "Wallet (v5R1, v4R2)" imported successfully')).toBeVisible();
  await receiver.screenshot({ path: info.outputPath('import.png') });
  await press(receiver, 'Done');
  await expect(receiver.getByText('Wallet (v5)')).toBeVisible();
  // The list shows the imported v5 wallet, while the v4 one is looked for in storage. Copying
  // localStorage into one JSON text lets the check find the name without knowing which key holds
  // it.
  const names = await receiver.evaluate(() => JSON.stringify({ ...localStorage }));
  expect(names).toContain('Wallet (v4)');
});
