import type { ReactNode } from 'react';
import { t } from '@/i18n/t';

/** What a row gives way to when it is swiped to the left. Without action and icon it doesn't. */
export interface RowSwipe<Record> {
  rightAction?: (record: Record) => void;
  rightActionIcon?: ReactNode;
  /** What the action is called. */
  rightActionLabel?: 'common.hideWithName' | 'common.showWithName';
}

/** The same as `SwipeFrame` takes it. `name` tells the row's action from its neighbours'. */
export function swipeOf<Record>(props: RowSwipe<Record>, record: Record, name: string) {
  const { rightAction, rightActionIcon: icon, rightActionLabel = 'common.hideWithName' } = props;
  if (!rightAction || !icon) return null;
  return { icon, label: t(rightActionLabel, { name }), onAction: () => rightAction(record), isApart: true };
}
