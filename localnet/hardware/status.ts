export const Status = {
  done: 0x9000,
  refused: 0x6985,
  locked: 0x5515,
  blind: 0xbd00,
  wrongParameter: 0x6a86,
  wrongLength: 0x6a87,
  unknownInstruction: 0x6d00,
  unknownClass: 0x6e00,
  wrongPath: 0xb0bd,
  transferTooLong: 0xb004,
  dataTooLong: 0xb005,
  outOfTurn: 0xb007,
  proofTooLong: 0xb00b,
  unreadableTransfer: 0xb010,
  unreadableData: 0xb011,
} as const;

/** Ends a command with a status word and no data. */
export class Failure extends Error {
  constructor(readonly status: number) {
    super(status.toString(16));
  }
}
