/** How a row is picked. Keep the object the same from one drawing to the next, and rows that don't change stay as they are. */
export interface SelectParams<Record> {
  /** In place of what a tap does by itself. */
  onSelect?: (record: Record) => void;
  selectedFn?: (record: Record) => boolean;
  /** Draws no tick. */
  hideSelection?: boolean;
  /** Draws the balance in place of the tick. */
  forceBalance?: boolean;
}
