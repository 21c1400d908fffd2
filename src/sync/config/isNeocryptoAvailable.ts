import { type CountryCodes, getCountryCodes, inThreeLetters, useCountryCodes } from '@/core/getCountryCodes';

const blockedCountries = [
  'AL AF BS BB BW BF KH KY CU KP HT GH JM IR IQ GI MU MA MM NI PK PA',
  'PH SN SS SY TT UG VU YE AO BI CF CG CD GW LR LY ML SL SO CI US ZW',
].flatMap((line) => line.split(' '));

/** Whether the partner sells coins in the device's country and in its store account's, which has to be known. */
export const isNeocryptoAvailable = ({ countryCode, storeFrontCode }: CountryCodes = getCountryCodes()): boolean =>
  !!storeFrontCode && !blockedCountries.some((code) => code === countryCode || inThreeLetters(code) === storeFrontCode);

export const useIsNeocryptoAvailable = (): boolean => isNeocryptoAvailable(useCountryCodes());
