/*
 * Draws the banner of a payment that waits for confirmation, with its data faked, and reports
 * layouts to it by hand. The shield that takes the taps is replaced by a counter, so the test sees
 * when a new one is put up. A new shield must rise if the banner has moved, and none if it is laid
 * out again in the same place.
 */
import { expect, jest, test } from '@jest/globals';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { PaymentOtpBanner } from '@/screens/card/payments/components/PaymentOtpBanner';
import { Address } from '@/ton/address';

const mockShield = { risen: 0 };
jest.mock('@/navigation/RequestShield', () => ({
  RequestShield() {
    const { useEffect } = require('react');
    // With no dependencies the effect runs once for each mount, so this counts new shields and not
    // their renders.
    useEffect(() => void mockShield.risen++, []);
    return null;
  },
}));
jest.mock('@/screens/card/payments/components/useAnswerPayment', () => ({ useAnswerPayment: () => ({}) }));
jest.mock('@/screens/card/payments/data/useNuvelaOtp', () => ({
  useNuvelaOtp: () => ({
    txnId: 'held',
    type: 'confirmation_request',
    status: 'PENDING',
    expiresAt: new Date(Date.now() + 300_000).toISOString(),
    amount: '12.50',
    currency: 'EUR',
  }),
}));

test('a held payment that moves under a finger takes no tap for a moment', async () => {
  await render(<PaymentOtpBanner address={new Address(0, new Uint8Array(32))} />);
  const standAt = (y: number) =>
    fireEvent(screen.getByText('12.50 EUR'), 'layout', { nativeEvent: { layout: { y, height: 130 } } });
  await standAt(158);
  const before = mockShield.risen;
  await standAt(158);
  expect(mockShield.risen).toBe(before);
  // From 158 to 24 the banner has moved, so one more shield rises.
  await standAt(24);
  expect(mockShield.risen).toBe(before + 1);
});
