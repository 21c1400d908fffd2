import { StyleSheet, View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useChangellyTransactions } from '../data/orders';
import { OrderItemView } from './OrderItemView';

/** The wallet's exchange orders at home. Nothing while there are none. */
export function OrdersList() {
  const { navigateChangellyOrder } = useTypedNavigation();
  const { data: orders } = useChangellyTransactions();
  const open = (changellyTransaction: ChangellyTransaction) => navigateChangellyOrder({ changellyTransaction });
  if (!orders?.length) return null;
  return (
    <View style={styles.list}>
      {orders.map((order) => (
        <OrderItemView key={order.id} order={order} onPress={open} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 16, paddingHorizontal: 16 } });
