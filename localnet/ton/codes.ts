/*
 * Finds a contract's code by name and decodes it again on every call.
 */
import { Cell } from '@/ton/cell/Cell';
import codes from './contract-codes.json' with { type: 'json' };

export type ContractName = keyof typeof codes;

export const contractCode = (name: ContractName): Cell => Cell.fromBase64(codes[name].code);
