/*
 * Checks that a context change made during a freeze stays unseen until the freeze ends.
 */
import { render } from '@testing-library/react';
import { createContext, memo, use } from 'react';
import { expect, test } from 'vitest';
import { Freeze } from './Freeze';

const Price = createContext(1);
const IsFrozen = createContext(false);
const Amount = memo(() => use(Price));
const Tab = memo(() => <Freeze freeze={use(IsFrozen)}>{card}</Freeze>);
/**
 * This element and `tab` are made once, so a rerender hands React the same ones and only the
 * contexts can reach what is inside.
 */
const card = (
  <div>
    <Amount />
  </div>
);
const tab = (
  <div>
    <Tab />
  </div>
);

test('what has changed around a frozen part shows once it goes on', () => {
  const home = (price: number, isFrozen: boolean) => (
    <IsFrozen value={isFrozen}>
      <Price value={price}>{tab}</Price>
    </IsFrozen>
  );
  const { rerender, container } = render(home(1, false));
  rerender(home(1, true));
  rerender(home(2, true));
  // `textContent` also reads hidden nodes.
  expect(container.textContent).toBe('1');
  rerender(home(2, false));
  expect(container.textContent).toBe('2');
});
