import { useIsFocused } from '@react-navigation/native';
import { TapShield } from '@/ui/components/TapShield';
import { useFirmToasts } from '@/ui/feedback/Toasts';

/** The shield of a screen that signs. It rises whenever that comes to the front: a page may put one request beneath another. */
export function RequestShield() {
  const isInFront = useIsFocused();
  useFirmToasts(isInFront);
  return isInFront ? <TapShield ms={500} /> : null;
}
