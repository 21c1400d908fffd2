import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';

/** The first value at once, then each value that has stood for `ms` milliseconds. */
export function useDebouncedValue<Value>(value: Value, ms: number): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => after(ms, () => setSettled(() => value)), [value, ms]);
  return settled;
}
