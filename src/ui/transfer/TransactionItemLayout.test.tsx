/*
 * Guards the cut that keeps a huge comment from being laid out in full in a list row.
 */
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { TransactionItemLayout } from './TransactionItemLayout';

test('a row lays out only the beginning of a comment, however long a stranger has made it', () => {
  const comment = `Rent ${'क्ष्म्य'.repeat(8000)}`;
  const { container } = render(
    <TransactionItemLayout avatar={null} title="Received" subtitle="Alice" comment={comment}>
      {null}
    </TransactionItemLayout>,
  );
  // Of some 56,000 code units the row takes 300, "Rent " among them.
  expect(container.textContent).toMatch(/^ReceivedAliceRent .{100,300}$/);
});
