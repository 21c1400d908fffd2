export type Line = [label: string, value: string];

/** What the device shows its owner. */
export interface Screen {
  title: string;
  lines: Line[];
}

/** A request as the device has understood it. */
export interface Signing {
  screen: Screen;
  /** Goes into the answer. */
  hash: Uint8Array;
  /** What the key signs. */
  message: Uint8Array;
}
