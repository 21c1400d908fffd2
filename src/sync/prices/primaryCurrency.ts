import { noteUnsent, useCloudValue } from '../shared/useCloudValue';

interface PrimaryCurrencyDocument {
  currency: string;
}

/** The code of the currency in which the selected wallet's user wants to read values, and its setter. */
export function usePrimaryCurrency(): [code: string, setCode: (code: string) => void] {
  const [{ currency }, update] = useCloudValue<PrimaryCurrencyDocument>('primaryCurrency-v1', (document) => {
    document.currency = 'USD';
  });
  const setCode = (code: string) => {
    update((document) => {
      document.currency = code;
    }).catch(noteUnsent);
  };
  return [typeof currency === 'string' ? currency : 'USD', setCode];
}
