import { useEffect, useRef } from 'react';

/** A cell with the value of the latest completed draw, for handlers that are made only once. */
export function usePrevious<Value>(value: Value) {
  const cell = useRef<Value>(undefined);
  useEffect(() => {
    cell.current = value;
  });
  return cell;
}
