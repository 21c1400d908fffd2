import { StyleSheet, View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useFew } from '@/ui/sections/useFew';
import { termsOf } from '../data/deposit';
import { useChangellyTransactions } from '../data/orders';
import { OrderItemView } from './OrderItemView';

/** The wallet's exchange orders at home, also those that a stranger has made for it. Nothing while there are none. */
export function OrdersList() {
  const { navigateChangellyOrder } = useTypedNavigation();
  const { data: orders } = useChangellyTransactions();
  const open = (changellyTransaction: ChangellyTransaction) => navigateChangellyOrder({ changellyTransaction });
  const [few, more] = useFew(orders ?? []);
  if (few.length === 0) return null;
  return (
    <View style={styles.list}>
      {few.map((order) => (
        <OrderItemView key={termsOf(order)} order={order} onPress={open} />
      ))}
      {more}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 16, paddingHorizontal: 16 } });
