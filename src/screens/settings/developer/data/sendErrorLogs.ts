/*
 * Posts error records to the service, alone or as a run that can be aborted. A run deletes what
 * was accepted and leaves the rest stored, so failed records can be sent again later.
 */
import { z } from 'zod';
import { realClock } from '@/core/calls/backoff';
import { deleteErrorLog, type ErrorLog } from '@/core/log';
import { postToService } from '@/core/service/serviceApi';
import { appVersion } from '@/platform/appVersion';
import { isIos } from '@/platform/os';

const PAUSE_MS = 50;

/** Tells whether the service has taken the record. One attempt. */
export function sendErrorLog({ message, stack, url, additionalData, id, timestamp }: ErrorLog): Promise<boolean> {
  // The text 'abc' becomes `{ value: 'abc' }`. Null also has the type 'object', and spreading it
  // adds nothing.
  const members = typeof additionalData === 'object' ? additionalData : { value: additionalData };
  const report = {
    message,
    stack,
    url,
    platform: isIos ? 'ios' : 'android',
    appVersion,
    additionalData: { ...members, errorId: id, errorTimestamp: timestamp },
  };
  return postToService('/client-error/report', report, z.unknown()).then(
    () => true,
    () => false,
  );
}

/** Uploads the records one by one until the signal aborts, and deletes each that has arrived. */
export async function sendErrorLogs(
  records: readonly ErrorLog[],
  onAttempted: (count: number) => void,
  signal: AbortSignal,
): Promise<{ sent: number; failed: number }> {
  const counts = { sent: 0, failed: 0 };
  for (const [index, record] of records.entries()) {
    if (index > 0) await realClock.wait(PAUSE_MS, signal);
    // Looked at after the pause, so an abort during it starts no further post. A post already
    // under way is still finished and counted.
    if (signal.aborted) break;
    const isSent = await sendErrorLog(record);
    if (isSent) deleteErrorLog(record.id);
    counts[isSent ? 'sent' : 'failed']++;
    onAttempted(index + 1);
  }
  return counts;
}
