/** A banner as the card service's invite check brings it. Only its action has a Russian text. */
export const serverBanner = (id: number, title: string, path?: string) => ({
  id,
  path,
  content: {
    title: { en: title, ru: '' },
    subtitle: { en: 'Pay with your coins in any shop', ru: '' },
    action: { en: 'Get a card', ru: 'Получить карту' },
  },
});
