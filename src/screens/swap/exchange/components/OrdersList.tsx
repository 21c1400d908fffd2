import { useAtomValue } from 'jotai';
import { StyleSheet, View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { changellyEventsAtom } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useFew } from '@/ui/sections/useFew';
import { termsOf } from '../data/deposit';
import { useChangellyTransactions } from '../data/orders';
import { OrderItemView } from './OrderItemView';

/**
 * The wallet's exchange orders at home, also those that a stranger has made for it: no number of them hides what the user has
 * ordered on this device. Nothing while there are none.
 */
export function OrdersList() {
  const { navigateChangellyOrder } = useTypedNavigation();
  const { data: orders = [] } = useChangellyTransactions();
  const marks = useAtomValue(changellyEventsAtom);
  const open = (changellyTransaction: ChangellyTransaction) => navigateChangellyOrder({ changellyTransaction });
  const isOwn = ({ id }: ChangellyTransaction) => marks[id]?.isMadeHere === true;
  const [few, more] = useFew(orders.filter((order) => !isOwn(order)));
  const shown = [...orders.filter(isOwn), ...few];
  if (shown.length === 0) return null;
  return (
    <View style={styles.list}>
      {shown.map((order) => (
        <OrderItemView key={termsOf(order)} order={order} onPress={open} />
      ))}
      {more}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 16, paddingHorizontal: 16 } });
