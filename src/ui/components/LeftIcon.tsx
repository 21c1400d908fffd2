/*
 * Gives a row its leading 24 by 24 slot, filled by a picture or by any element.
 */
import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Picture } from '@/platform/picture';

export interface LeftIconProps {
  leftIcon?: Picture;
  leftIconComponent?: ReactNode;
}

/** The picture or drawing at the start of a row. */
export function LeftIcon({ leftIcon, leftIconComponent }: LeftIconProps) {
  // The picture wins when both are given.
  if (leftIcon) return <Image source={leftIcon} style={styles.box} />;
  if (leftIconComponent) return <View style={styles.box}>{leftIconComponent}</View>;
  return null;
}

/**
 * The margin belongs to the slot, so a row without an icon has no gap before its title.
 */
const styles = StyleSheet.create({
  box: { width: 24, height: 24, marginRight: 13, alignItems: 'center', justifyContent: 'center' },
});
