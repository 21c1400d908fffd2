import { expect, it } from 'vitest';
import { browserPageAddress, type PageContext, servicePageAddress } from './pageAddress';

const context: PageContext = {
  address: 'EQ-_',
  lang: 'de',
  currency: 'EUR',
  themeStyle: 'dark',
  pushNotifications: false,
};
const visit = 'address=EQ-_&utm_source=quillon&utm_content=extension&ref=quillon';
const looks = 'currency=EUR&themeStyle=dark&theme-style=dark&theme=nuvela&pushNotifications=false';

it.each([
  ['https://a.test', undefined, `https://a.test/?${visit}&lang=de&${looks}`],
  ['https://a.test/?lang=ru&x=1&lang=uk#top', 'a-1', `https://a.test/?lang=de&x=1&${visit}&${looks}&refId=a-1#top`],
  ['https://a.test', 'a b/', `https://a.test/?${visit}&lang=de&${looks}&refId=a%2520b%252F`],
  ['a.test', 'a', 'a.test'],
])('the browser opens %s, reached by %s', (url, refId, address) =>
  expect(browserPageAddress(url, context, refId)).toBe(address),
);

it('adds nothing without a wallet', () =>
  expect(browserPageAddress('https://a.test', { ...context, address: undefined })).toBe('https://a.test'));

it("tells a service's page less", () =>
  expect(servicePageAddress('https://a.test', context)).toBe(
    `https://a.test/?${visit}&lang=de&currency=EUR&themeStyle=dark&pushNotifications=false`,
  ));
