/*
 * Simulates two hardware devices and their Bluetooth and USB connections to a phone. Search
 * sockets hear about the adapter, USB changes and devices found; link sockets carry commands to
 * one device and its answers back. A command is answered at once or leaves a prompt waiting, one
 * per device, until a button press, a lock or the loss of its link ends it. Changes to the
 * switches or to Bluetooth close the links that can no longer exist.
 */
import type { WebSocket } from 'ws';
import { toHex } from '@/ton/bytes';
import { type Prompt, TestDevice, withStatus } from './device';
import { type DeviceId, deviceIds, models } from './models';
import type { Screen } from './signing';
import { Status } from './status';

export type Road = 'ble' | 'usb';

export interface Switches {
  locked: boolean;
  appOpen: boolean;
  version: string;
  blindSigning: boolean;
  inRange: boolean;
  plugged: boolean;
}

export interface Bluetooth {
  /** "PoweredOn", "PoweredOff", "Unauthorized" and others. */
  state: string;
  /** The cause with which each search fails. */
  scanError: string | null;
}

interface Unit {
  device: TestDevice;
  inRange: boolean;
  plugged: boolean;
  links: Map<WebSocket, Road>;
  waiting: { prompt: Prompt; link: WebSocket } | null;
}

/**
 * News goes out as JSON text, while a device's answers are sent as binary frames, so the receiver
 * can tell them apart.
 */
const tell = (socket: WebSocket, frame: object) => socket.send(JSON.stringify(frame));

const unitOf = (id: DeviceId, isAtHand: boolean): Unit => ({
  device: new TestDevice(models[id].phrase),
  inRange: isAtHand,
  plugged: isAtHand,
  links: new Map(),
  waiting: null,
});

/** The devices, and the air and the cable between them and a phone. */
export class Desk {
  readonly #units: Record<DeviceId, Unit> = { nano: unitOf('nano', true), flex: unitOf('flex', false) };
  readonly #searches = new Set<WebSocket>();
  bluetooth: Bluetooth = { state: 'PoweredOn', scanError: null };
  readonly log: { id: DeviceId; command: string }[] = [];

  describe(id: DeviceId): Switches & { links: Road[]; screen: Screen | null } {
    const { device, inRange, plugged, links, waiting } = this.#units[id];
    const { locked, appOpen, version, blindSigning } = device;
    const screen = waiting?.prompt.screen ?? null;
    return { locked, appOpen, version, blindSigning, inRange, plugged, links: [...links.values()], screen };
  }

  set(id: DeviceId, change: Partial<Switches>): void {
    const unit = this.#units[id];
    const before = this.describe(id);
    const { locked, appOpen, version, blindSigning, inRange, plugged } = { ...before, ...change };
    Object.assign(unit.device, { locked, appOpen, version, blindSigning });
    Object.assign(unit, { inRange, plugged });

    // This must come before any link is cut: cutting drops a waiting prompt without an answer, and
    // the phone would not learn that the device was locked.
    if (locked) this.#answer(unit, () => withStatus(Status.locked));
    if (plugged !== before.plugged) this.#tellAll({ usb: plugged ? 'add' : 'remove', id });
    // USB links of an unplugged device go first. Otherwise `drop` would still find one and
    // announce the device as added again.
    this.#cutUnreachable(unit);
    if (appOpen !== before.appOpen) this.drop(id);
    if (inRange && !before.inRange) for (const search of this.#searches) this.#scan(search);
  }

  setBluetooth(change: Partial<Bluetooth>): void {
    this.bluetooth = { ...this.bluetooth, ...change };
    for (const id of deviceIds) this.#cutUnreachable(this.#units[id]);
    if (change.state) this.#tellAll({ adapter: change.state });
    for (const search of this.#searches) this.#scan(search);
  }

  /** The device is gone for a moment. */
  drop(id: DeviceId): void {
    const unit = this.#units[id];
    // Searches hear of the brief absence just when a USB link is open; Bluetooth links are simply
    // closed.
    if ([...unit.links.values()].includes('usb')) {
      this.#tellAll({ usb: 'remove', id });
      this.#tellAll({ usb: 'add', id });
    }
    for (const link of unit.links.keys()) this.#cut(unit, link);
  }

  /** False when no device asks anything. */
  press(approve: boolean): boolean {
    // `some` stops at the first device that had a prompt, so one press answers one prompt even if
    // both devices are asking.
    return deviceIds.some((id) => this.#answer(this.#units[id], (prompt) => prompt.press(approve)));
  }

  addSearch(socket: WebSocket): void {
    this.#searches.add(socket);
    socket.on('close', () => this.#searches.delete(socket));
    tell(socket, { adapter: this.bluetooth.state });
    for (const id of deviceIds) if (this.#units[id].plugged) tell(socket, { usb: 'add', id });
    this.#scan(socket);
  }

  addLink(link: WebSocket, id: DeviceId, road: Road): void {
    const unit = this.#units[id];
    // A link that can't be made is closed without a word; the product name is sent once a link
    // stands.
    if (!this.#reaches(unit, road)) {
      link.close();
      return;
    }
    unit.links.set(link, road);
    // Without this, a prompt whose phone has gone would keep the device busy.
    link.on('close', () => this.#cut(unit, link));
    link.on('message', (frame: Buffer, isBinary) => {
      // Frames can still arrive after a cut, while the socket is closing.
      if (!unit.links.has(link)) return;
      // A binary frame is a command. Text is a button press, heeded just from the link whose
      // prompt is waiting, and anything but "approve" refuses.
      if (isBinary) this.#receive(id, link, Uint8Array.from(frame));
      else if (unit.waiting?.link === link) this.#answer(unit, (prompt) => prompt.press(`${frame}` === 'approve'));
    });
    tell(link, { productName: models[id].productName });
  }

  #receive(id: DeviceId, link: WebSocket, command: Uint8Array): void {
    const unit = this.#units[id];
    this.log.push({ id, command: toHex(command) });
    // A command that comes while a prompt waits is not passed to the device; its link is cut, as
    // when the device gives no answer. If that link owns the prompt, the prompt goes too; if it is
    // another link, the prompt stays.
    const answer = unit.waiting ? null : unit.device.receive(command);
    if (!answer) this.#cut(unit, link);
    else if (answer instanceof Uint8Array) link.send(answer);
    else {
      unit.waiting = { prompt: answer, link };
      tell(link, { screen: answer.screen });
    }
  }

  /**
   * With no prompt waiting, `answerOf` isn't called and the result is false, which lets `press`
   * move on to the next device.
   */
  #answer(unit: Unit, answerOf: (prompt: Prompt) => Uint8Array): boolean {
    const { waiting } = unit;
    unit.waiting = null;
    waiting?.link.send(answerOf(waiting.prompt));
    return waiting !== null;
  }

  #reaches({ plugged, inRange }: Unit, road: Road): boolean {
    return road === 'usb' ? plugged : inRange && this.bluetooth.state === 'PoweredOn';
  }

  #cutUnreachable(unit: Unit): void {
    for (const [link, road] of unit.links) if (!this.#reaches(unit, road)) this.#cut(unit, link);
  }

  /**
   * May run twice for one link, as closing it triggers the close handler. The second run finds
   * nothing left to remove.
   */
  #cut(unit: Unit, link: WebSocket): void {
    unit.links.delete(link);
    if (unit.waiting?.link === link) unit.waiting = null;
    link.close();
  }

  #scan(search: WebSocket): void {
    // While an error is set, a search gets the error and no devices, even those within range.
    const { scanError } = this.bluetooth;
    if (scanError) tell(search, { scanError });
    const found = scanError ? [] : deviceIds.filter((id) => this.#reaches(this.#units[id], 'ble'));
    // A device announces itself again and again.
    for (const id of [...found, ...found]) tell(search, { device: { id, name: models[id].name } });
  }

  #tellAll(frame: object): void {
    for (const search of this.#searches) tell(search, frame);
  }
}
