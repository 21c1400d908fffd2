/** What the card service knows a wallet's holder by. Absent before the enrolment. */
export const getNuvelaToken = (_address: string): string | undefined => undefined;
