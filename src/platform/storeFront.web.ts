import { getEnrolled } from './browserDevice/enrolled';
import { deviceRegion } from './locale';

/** The country that the browser's device record names, else the locale's country. */
export async function askStoreFront(): Promise<string> {
  const { storeFront = deviceRegion() } = getEnrolled();
  return storeFront ?? '';
}
