import { Profiler, type ReactNode } from 'react';

declare global {
  /** How often each part was drawn. Only a development build counts. */
  var renders: Record<string, number>;
}
globalThis.renders = {};

export const Counted = ({ name, children }: { name: string; children: ReactNode }) => (
  <Profiler
    id={name}
    onRender={() => {
      globalThis.renders[name] = (globalThis.renders[name] ?? 0) + 1;
    }}
  >
    {children}
  </Profiler>
);
