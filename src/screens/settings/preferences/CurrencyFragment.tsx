/*
 * Lists the values of `PrimaryCurrency` as radio rows and stores the one pressed. The mark follows
 * the stored value from `usePrimaryCurrency`, with no copy kept in the screen.
 */
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';
import { CurrencySymbols, PrimaryCurrency } from '@/ui/format/currency';
import { ChooserRow } from '../components/ChooserRow';

/** In which money the selected wallet's values are shown, on all its devices. */
export const CurrencyFragment = fragment(CurrencyScreen);

function CurrencyScreen() {
  const toaster = useToaster();
  const [currency, setCurrency] = usePrimaryCurrency();

  const onCurrency = (code: PrimaryCurrency) => {
    // Pressing the marked row neither writes again nor claims a change.
    if (code === currency) return;
    // The toast follows at once and does not wait for the outcome. The screen stays open, so
    // another currency can be tried straight away.
    setCurrency(code);
    toaster.show({
      message: `${t('common.currencyChanged')}: ${code}`,
      type: 'default',
      duration: ToastDuration.SHORT,
    });
  };
  return (
    <SettingsScreen title={t('settings.primaryCurrency')}>
      <Content role="radiogroup">
        {Object.values(PrimaryCurrency).map((code) => (
          <ChooserRow
            key={code}
            title={`${code} (${CurrencySymbols[code].symbol})`}
            subtitle={CurrencySymbols[code].label}
            selected={code === currency}
            onPress={() => onCurrency(code)}
          />
        ))}
      </Content>
    </SettingsScreen>
  );
}
