/**
 * What became of a payment that is no screen's business any more. The stored transfer keeps it as `unheard`, and bars
 * nothing then. It is told again after each start, until the user has heard it.
 */
export interface TransferNews<Payment, Outcome> {
  /** What its pending record shows. The notice names it by that: another payment may be on the screen by now. */
  payment: Payment;
  outcome: Outcome;
  /** The user was told that it failed, or can be sent again, and has to read that it went through after all. */
  isCorrection?: boolean;
  /** Stands on what isn't the last word. */
  final?: Promise<{ status: string }>;
  /** The user has read it. */
  heard(): void;
}
