/** The owner pressed "Reject". */
export const REFUSED = 0x6985;
/** The device can't show the transfer, and its setting for such ones is off. */
export const BLIND_SIGNING_OFF = 0xbd00;

export class LockedDeviceError extends Error {
  override name = 'LockedDeviceError';

  constructor() {
    super('The device is locked');
  }
}

/** The connected device lacks the key: it is another one than the account's, or holds another phrase. */
export class OtherDeviceError extends Error {
  override name = 'OtherDeviceError';

  constructor() {
    super("This account's key is not on the device");
  }
}

/** The device has answered with a status word other than "done". */
export class DeviceStatusError extends Error {
  override name = 'DeviceStatusError';

  constructor(readonly statusCode: number) {
    const word = `0x${statusCode.toString(16).padStart(4, '0')}`;
    super(statusCode === REFUSED ? `Rejected on the device (${word})` : `The device has answered ${word}`);
  }
}

export const hasStatus = (error: unknown, statusCode: number): boolean =>
  error instanceof DeviceStatusError && error.statusCode === statusCode;
