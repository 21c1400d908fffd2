/**
 * Lines on a grid of 24, drawn 2 wide with round ends. "M… h.01" is a dot.
 */
export const iconPaths = {
  arrowBack: 'M19 12H5M11 6l-6 6 6 6',
  back: 'M14 8l-4 4 4 4',
  check: 'M6 12.5l4 4 8-9',
  chevronDown: 'M5 9l7 7 7-7',
  close: 'M8 8l8 8M16 8l-8 8',
  forward: 'M10 8l4 4-4 4',
  info: 'M12 3a9 9 0 1 0 0 18a9 9 0 1 0 0-18M12 11.5v4.5M12 8h.01',
  warning: 'M12 4l9 16H3zM12 10.5v4M12 17h.01',
} as const;

export type IconName = keyof typeof iconPaths;
