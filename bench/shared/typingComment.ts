/*
 * Opens the app with one wallet, fills in a payment and then types a single key into its comment.
 * Drawn components and requests are both collected around that key alone.
 */
import { fillDevice } from '../../e2e/support/device';
import { press } from '../../e2e/support/screen';
import { field, fillPayment } from '../../e2e/support/send';
import { samplePhrase } from '../../localnet/sample';
import { noteCommits, takeDrawn } from './commits';
import { openStage } from './stage';

/** The sections of the send screen that one key in the comment draws, and the requests that it causes. */
export async function typeIntoComment(): Promise<{ sections: string[]; requests: string[] }> {
  const stage = await openStage({ isDevelopment: true });
  const page = await stage.newPage();
  const openPage = (name: string) => stage.open(page, name);
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  // Works from the next load on, so it has to come before the app is opened.
  await noteCommits(page);
  await openPage('app');
  await press(page, 'Send');
  await fillPayment(page, { to: 'alice.ton', amount: '1.5' });
  await page.getByText('Network fee').waitFor();
  // Types the first letters and waits for quiet, so that their effects aren't counted for the "h".
  await stage.requestsAfter(() => field(page, 'Message (optional)').pressSequentially('Lunc'));

  await takeDrawn(page);
  const requests = await stage.requestsAfter(() => page.keyboard.type('h'));
  const drawn = await takeDrawn(page);
  await stage.close();
  // SimpleTransferFees becomes "Fees", and other components vanish. A section drawn twice is
  // listed twice.
  const sections = drawn.flatMap((name) => /^SimpleTransfer(Address|Amount|Comment|Fees)$/.exec(name)?.[1] ?? []);
  return { sections, requests };
}
