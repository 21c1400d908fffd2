/** The section of the send screen that is being edited. */
export const SelectedInput = { ADDRESS: 0, AMOUNT: 1, COMMENT: 2 } as const;
export type SelectedInput = (typeof SelectedInput)[keyof typeof SelectedInput];
