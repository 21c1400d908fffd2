import { buildPhones } from '../../scripts/bundle';

/** Once, before the test files: built side by side, one's bundles would replace those that another is reading. */
export default async function setup(): Promise<void> {
  await buildPhones();
}
