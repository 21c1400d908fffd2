import type { ReactNode } from 'react';

/** What a row gives way to when it is swiped to the left. Without action and icon it doesn't. */
export interface RowSwipe<Record> {
  rightAction?: (record: Record) => void;
  rightActionIcon?: ReactNode;
  /** What the action is called. */
  rightActionLabel?: string;
}

/** The same as `SwipeFrame` takes it. `name` tells the row's action from its neighbours'. */
export function swipeOf<Record>(props: RowSwipe<Record>, record: Record, name: string) {
  const { rightAction, rightActionIcon: icon, rightActionLabel = '' } = props;
  if (!rightAction || !icon) return null;
  return { icon, label: `${rightActionLabel} ${name}`, onAction: () => rightAction(record), isApart: true };
}
