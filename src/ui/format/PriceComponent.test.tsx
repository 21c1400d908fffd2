/*
 * Renders two pills, first without prices and then inside `PriceContext`, and compares their whole
 * text.
 */
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { PriceContext, type PriceTuple } from '@/sync/prices/prices';
import { baseTheme } from '../theme/palettes';
import { PriceComponent } from './PriceComponent';

test('the pill shows the primary currency unless told otherwise, and nothing before the first price', () => {
  const asset = (usd: number) => ({ price: { usd, rates: { USD: 1, EUR: 0.5 } } });
  const prices: PriceTuple = [asset(3), 'EUR', asset(0), asset(0), asset(0)];
  const pills = (
    <>
      <PriceComponent amount={-2_000_000_000n} theme={baseTheme} prefix="+" suffix="!" showSign />
      <PriceComponent amount={2_000_000_000n} theme={baseTheme} currencyCode="USD" priceUSD={1} />
    </>
  );
  const { container, rerender } = render(pills);
  expect(container.textContent).toBe('');
  rerender(<PriceContext value={prices}>{pills}</PriceContext>);
  // -2 TON at 3 dollars and half a euro per dollar make -3.00 €, and the prefix goes in front
  // whatever the sign. The second pill takes its own `priceUSD`: 2 times 1 dollar.
  expect(container.textContent).toBe('+-3.00 €!2.00 $');
  // What follows the separator, suffix included, is a nested text of its own; its parent holds the
  // whole.
  expect(screen.getByText('00 €!').parentElement?.textContent).toBe('+-3.00 €!');
});
