/*
 * Joins the Bluetooth and USB halves into one port, ignoring the service URL.
 */
import { createBluetooth } from './ledger/bluetooth';
import { createUsb } from './ledger/usb';
import type { CreateLedgerPort } from './ledgerLink.types';

export const createLedgerPort: CreateLedgerPort = () => ({ ...createBluetooth(), ...createUsb() });
