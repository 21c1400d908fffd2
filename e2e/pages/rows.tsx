/*
 * Draws 500 switches and counts their redraws in `globalThis.rowsHook`, through which one row can
 * also be flipped or a toast shown. Comparing `drawn` before and after such a call tells how many
 * rows it cost.
 */
import { registerRootComponent } from 'expo';
import { Profiler, useEffect, useState } from 'react';
import { ScrollView } from 'react-native';
import { App } from '@/app/App';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { useToaster } from '@/ui/feedback/Toasts';

/** 500 rows, and how many of them were drawn so far. Only a development build counts. */
export interface RowsHook {
  drawn: number;
  changeOne(): void;
  showToast(): void;
}

declare global {
  var rowsHook: RowsHook;
}

/**
 * React calls this for a row when something inside its `Profiler` commits an update, so the first
 * mount alone adds 500.
 */
const count = () => {
  globalThis.rowsHook.drawn++;
};

function Rows() {
  const [values, setValues] = useState(() => new Array<boolean>(500).fill(false));
  const toaster = useToaster();
  // `with` copies the array and replaces one entry. Starting from `latest` keeps two quick changes
  // from undoing each other.
  const change = (index: number, value: boolean) => setValues((latest) => latest.with(index, value));
  useEffect(() => {
    globalThis.rowsHook.changeOne = () => setValues((latest) => latest.with(250, !latest[250]));
    globalThis.rowsHook.showToast = () => toaster.show({ type: 'default', message: 'A toast' });
  }, [toaster]);
  return (
    <ScrollView>
      {values.map((value, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: rows neither come nor go
        <Row key={index} index={index} value={value} onChange={change} />
      ))}
    </ScrollView>
  );
}

interface RowProps {
  index: number;
  value: boolean;
  onChange: (index: number, value: boolean) => void;
}

function Row({ index, value, onChange }: RowProps) {
  return (
    <Profiler id="row" onRender={count}>
      <ItemSwitch title={`Row ${index + 1}`} value={value} onChange={(next) => onChange(index, next)} />
    </Profiler>
  );
}

// Must exist before the first draw, because `count` increments it; the empty functions stand in
// until the effect has run.
globalThis.rowsHook = { drawn: 0, changeOne() {}, showToast() {} };

registerRootComponent(() => (
  <App>
    <Rows />
  </App>
));
