import { StyleSheet } from 'react-native';

/** Text styles, named by weight, size and line height. Colour and alignment come from where they are used. */
export const Typography = StyleSheet.create({
  medium10_12: { fontWeight: '500', fontSize: 10, lineHeight: 12 },
  medium13_18: { fontWeight: '500', fontSize: 13, lineHeight: 18 },
  medium15_20: { fontWeight: '500', fontSize: 15, lineHeight: 20 },
  medium17_24: { fontWeight: '500', fontSize: 17, lineHeight: 24 },
  regular13_18: { fontWeight: '400', fontSize: 13, lineHeight: 18 },
  regular15_20: { fontWeight: '400', fontSize: 15, lineHeight: 20 },
  regular17_24: { fontWeight: '400', fontSize: 17, lineHeight: 24 },
  semiBold15_20: { fontWeight: '600', fontSize: 15, lineHeight: 20 },
  semiBold17_24: { fontWeight: '600', fontSize: 17, lineHeight: 24 },
  semiBold20_28: { fontWeight: '600', fontSize: 20, lineHeight: 28 },
  semiBold24_30: { fontWeight: '600', fontSize: 24, lineHeight: 30 },
  semiBold27_32: { fontWeight: '600', fontSize: 27, lineHeight: 32 },
  semiBold32_38: { fontWeight: '600', fontSize: 32, lineHeight: 38 },
});
