import { useIsFocused } from '@react-navigation/native';
import { TapShield } from '@/ui/components/TapShield';

/** The shield of a screen that signs. It rises whenever that comes to the front: a page may put one request beneath another. */
export function RequestShield() {
  return useIsFocused() ? <TapShield ms={500} /> : null;
}
