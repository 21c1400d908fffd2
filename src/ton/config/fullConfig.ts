/*
 * Turns a map of raw configuration slices into one object with named, decoded fields. Each value
 * comes from its own parser, and the flat results of parameters 15, 16 and 17 are merged into
 * `validators`. Parsers move the read position of the slice they get, so a map serves one call;
 * `loadConfigParamsAsSlice` makes a new one from the same base64. What an absent entry leads to is
 * up to the parser of that field: an error for the whole call, null, or zeros for parameter 8.
 */
import type { Slice } from '../cell/Slice';
import { configParseBridge } from './bridge';
import { configParse5 } from './burning';
import { configParse28 } from './catchain';
import { configParse29 } from './consensus';
import { configParse15 } from './electionTimes';
import { configParseGasLimitsPrices } from './gasPrices';
import { configParse8 } from './globalVersion';
import { configParseMasterAddress, configParseMasterAddressRequired } from './masterAddress';
import { configParseMsgPrices } from './messagePrices';
import { configParse17 } from './stakeLimits';
import { configParse18 } from './storagePrices';
import { configParse16 } from './validatorCounts';
import { configParseValidatorSet } from './validatorSet';
import { configParse40 } from './validatorsPunish';
import { parseVotingSetup } from './voting';
import { configParse12 } from './workchains';

/** Reads every known parameter out of fresh slices. */
export function parseFullConfig(params: Map<number, Slice>) {
  // Fields are evaluated from top to bottom, so the first parser that throws ends the call and no
  // partial result comes out. Apart from that the order is free, since each number has its own
  // slice. The three spreads share no field name; an equal name would be overwritten by the later
  // spread without notice.
  return {
    configAddress: configParseMasterAddressRequired(params.get(0)),
    electorAddress: configParseMasterAddressRequired(params.get(1)),
    minterAddress: configParseMasterAddress(params.get(2)),
    feeCollectorAddress: configParseMasterAddress(params.get(3)),
    dnsRootAddress: configParseMasterAddress(params.get(4)),
    burningConfig: configParse5(params.get(5)),
    globalVersion: configParse8(params.get(8)),
    workchains: configParse12(params.get(12)),
    voting: parseVotingSetup(params.get(11)),
    validators: {
      ...configParse15(params.get(15)),
      ...configParse16(params.get(16)),
      ...configParse17(params.get(17)),
    },
    storagePrices: configParse18(params.get(18)),
    gasPrices: {
      masterchain: configParseGasLimitsPrices(params.get(20)),
      workchain: configParseGasLimitsPrices(params.get(21)),
    },
    msgPrices: {
      masterchain: configParseMsgPrices(params.get(24)),
      workchain: configParseMsgPrices(params.get(25)),
    },
    validatorSets: {
      prevValidators: configParseValidatorSet(params.get(32)),
      prevTempValidators: configParseValidatorSet(params.get(33)),
      currentValidators: configParseValidatorSet(params.get(34)),
      currentTempValidators: configParseValidatorSet(params.get(35)),
      nextValidators: configParseValidatorSet(params.get(36)),
      nextTempValidators: configParseValidatorSet(params.get(37)),
    },
    validatorsPunish: configParse40(params.get(40)),
    bridges: {
      ethereum: configParseBridge(params.get(71)),
      binance: configParseBridge(params.get(72)),
      polygon: configParseBridge(params.get(73)),
    },
    catchain: configParse28(params.get(28)),
    consensus: configParse29(params.get(29)),
  };
}
