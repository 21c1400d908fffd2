import { captureError, errorText } from '@/core/log';
import { dropRefusedToken } from './nuvelaToken';
import { statusOf } from './postToCardService';

interface Read {
  address: string;
  /** Absent for a call without one. */
  token?: string;
  /** For the error log. */
  place: string;
  extra: Record<string, unknown>;
}

/** How each read has failed since it last worked. Retries never end, and would push all else out of the error log. */
const failures = new Map<string, Set<string>>();

/** Logs a failure of the read and raises it again. The status 401 takes the token, and becomes "Unauthorized". */
export async function guardRead<Answer>(read: Promise<Answer>, { address, token, place, extra }: Read) {
  const key = `${place} ${address}`;
  try {
    const answer = await read;
    failures.delete(key);
    return answer;
  } catch (error) {
    const statusCode = statusOf(error);
    const known = failures.get(key) ?? new Set();
    if (!known.has(errorText(error))) captureError(error, place, { ...extra, statusCode });
    failures.set(key, known.add(errorText(error)));
    if (statusCode !== 401) throw error;
    if (token) dropRefusedToken(address, token);
    throw new Error('Unauthorized');
  }
}
