interface Enrolled {
  enrolled: 'biometric' | 'passcode' | 'none';
  types: readonly ('fingerprint' | 'face')[];
  /** The country of its app store account. Absent: the locale's. Null: it has no account. */
  storeFront?: string | null;
}

const KEY = 'device';
const asNew: Enrolled = { enrolled: 'biometric', types: ['fingerprint'] };

/** What the browser's device knows of its owner: JSON in local storage, so people and tests can change it. */
export function getEnrolled(): Enrolled {
  const text = typeof localStorage === 'undefined' ? null : localStorage.getItem(KEY);
  if (!text) return asNew;
  try {
    return { ...asNew, ...JSON.parse(text) };
  } catch {
    return asNew;
  }
}
