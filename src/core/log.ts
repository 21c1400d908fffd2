import { z } from 'zod';
import { sanitizeErrorData, sanitizeErrorValue } from './sanitizeErrorData';
import { errorLogStorage, readJson } from './stores/storage';

export interface Logger {
  log(text: string): void;
  warn(text: string): void;
}

/** Notes for developers. A release build writes them nowhere. */
export function logger(area: string): Logger {
  const label = area.padEnd(10).slice(0, 10);
  return {
    log: (text) => {
      if (__DEV__) console.log(label, text);
    },
    warn: (text) => {
      if (__DEV__) console.warn(label, text);
    },
  };
}

export const { log, warn } = logger('ui');

export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error));

const errorLogSchema = z.object({
  message: z.string(),
  stack: z.string().optional(),
  /** Where it happened: area and step, joined by a colon. */
  url: z.string().optional(),
  additionalData: z.unknown().optional(),
  id: z.string(),
  timestamp: z.number(),
});
export type ErrorLog = z.infer<typeof errorLogSchema>;

const KEY = 'error_logs';
const LIMIT = 50;

/** Keeps an unexpected error on the device, without its secrets. `place` is area and step: "BlocksWatcher:parse". */
export function captureError(error: unknown, place: string, extra?: Record<string, unknown>): void {
  const cause = error instanceof Error ? error.cause : undefined;
  saveErrorLog({
    message: errorText(error),
    stack: error instanceof Error ? error.stack : undefined,
    url: place,
    additionalData: cause === undefined ? extra : { ...extra, cause },
  });
}

export function saveErrorLog({ message, stack, url, additionalData }: Omit<ErrorLog, 'id' | 'timestamp'>): void {
  const timestamp = Date.now();
  const record: ErrorLog = {
    message: sanitizeErrorData(message),
    ...(stack && { stack: sanitizeErrorData(stack) }),
    ...(url && { url: sanitizeErrorData(url) }),
    ...(additionalData !== undefined && { additionalData: sanitizeErrorValue(additionalData) }),
    id: `${timestamp}_${Math.random().toString(36).slice(2, 9)}`,
    timestamp,
  };
  write([...getErrorLogs(), record].slice(-LIMIT));
}

/** Oldest first. */
export const getErrorLogs = (): ErrorLog[] => readJson(errorLogStorage, KEY, z.array(errorLogSchema)) ?? [];

export const getErrorLogsCount = (): number => getErrorLogs().length;

export const deleteErrorLog = (id: string): void => write(getErrorLogs().filter((record) => record.id !== id));

/** Deletes the records that have one of these texts anywhere in them. */
export function deleteErrorLogsNaming(names: readonly string[]): void {
  const records = getErrorLogs();
  const rest = records.filter((record) => {
    const text = JSON.stringify(record);
    return !names.some((name) => text.includes(name));
  });
  if (rest.length < records.length) write(rest);
}

export const clearAllErrorLogs = (): void => errorLogStorage.delete(KEY);

function write(records: ErrorLog[]): void {
  try {
    errorLogStorage.set(KEY, JSON.stringify(records));
  } catch {
    // The device is full. Whoever reports an error must not get another one for it.
  }
}
