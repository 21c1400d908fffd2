import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { ErrorBoundary } from '@/core/lifecycle/ErrorBoundary';
import { AppMode, useAppMode } from '@/core/preferences/appMode';
import type { Address } from '@/ton/address';
import { BlockFailure } from './BlockFailure';

/** What a block may know of an account of either kind. */
export interface OwnerProps {
  address: Address;
  /** The same, for lists of what somebody owns. */
  owner: Address;
  pubKey: Uint8Array;
}

export interface Block<Props> {
  id: string;
  /** Absent where it stands in both. */
  mode?: AppMode;
  /** Draws nothing while it has nothing to show. */
  component: ComponentType<Props>;
}

interface BlockListProps<Props> {
  blocks: readonly Block<Props>[];
  props: Props;
}

/** The blocks of the account's mode. Each may fail alone. */
export function BlockList<Props extends OwnerProps>({ blocks, props }: BlockListProps<Props>) {
  const [isWallet] = useAppMode(props.address);
  const current = isWallet ? AppMode.Wallet : AppMode.Cards;
  return (
    <View testID="blocks" style={styles.list}>
      {blocks
        .filter(({ mode }) => !mode || mode === current)
        .map(({ id, component: Block }) => (
          <ErrorBoundary key={id} place={`home:${id}`} fallback={(_error, retry) => <BlockFailure retry={retry} />}>
            <Block {...props} />
          </ErrorBoundary>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 24, paddingTop: 24 },
});
