/*
 * Lists the search engines as a radio group and saves the tapped one through the preference hook.
 * The hook's value alone decides which row is selected, so the screen keeps no state of its own
 * that could differ from it.
 */
import { searchEngines, useSearchEngine } from '@/core/preferences/searchEngine';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { ChooserRow } from '../components/ChooserRow';

export const SearchEngineFragment = fragment(SearchEngineScreen);

function SearchEngineScreen() {
  const [chosen, choose] = useSearchEngine();
  return (
    <SettingsScreen title={t('settings.searchEngine')}>
      <Content role="radiogroup">
        {searchEngines.map((engine) => (
          <ChooserRow
            key={engine}
            title={t(`browser.search.suggestions.${engine}`)}
            selected={engine === chosen}
            onPress={() => choose(engine)}
          />
        ))}
      </Content>
    </SettingsScreen>
  );
}
