/** Ends a subscription. Nothing is reported after it, and a second call does no harm. */
export type Stop = () => void;

/** A device that the Bluetooth search has found. */
export interface BleDescriptor {
  /** Opens it. */
  id: string;
  name: string;
}

export interface AdapterState {
  /** "PoweredOn", "PoweredOff", "Unauthorized" and others. */
  type: string;
  available: boolean;
}

export interface DeviceSearch {
  /** A device may be reported more than once. */
  onDevice(device: BleDescriptor): void;
  onComplete(): void;
  /** What Bluetooth refuses is an error named "HwTransportError", whose `type` tells the cause. */
  onError(error: unknown): void;
}

/** An open line to one device. It carries bytes and knows nothing of their meaning. */
export interface LedgerLink {
  /** "Ledger Nano X". Empty when the model is unknown. */
  productName: string;
  /**
   * Sends one command, and gives its answer with the status word at the end. The caller waits for it before the next.
   * Fails with a `LostLinkError` when the link drops or is closed, before or meanwhile.
   */
  exchange(command: Uint8Array): Promise<Uint8Array>;
  /** Hears that the link was lost. `close` is no drop. */
  onDrop(listener: () => void): Stop;
  /** Never fails, also not a second time or after a drop. */
  close(): void;
}

export interface LedgerPort {
  /** Reports the present state first, then each change. */
  watchAdapter(listener: (state: AdapterState) => void): Stop;
  search(listener: DeviceSearch): Stop;
  /** Fails when the device is out of reach. */
  openBle(id: string): Promise<LedgerLink>;
  /** Opens the first device that is plugged in, and waits for one if need be. Fails when `signal` ends the wait. */
  openUsb(signal: AbortSignal): Promise<LedgerLink>;
  watchUsb(listener: (event: 'add' | 'remove') => void): Stop;
}

/**
 * Loads and opens nothing until the port is used. `serviceUrl` ("http://127.0.0.1:4400") is where the browser finds its
 * test device; phones ignore it.
 */
export type CreateLedgerPort = (serviceUrl: string) => LedgerPort;
