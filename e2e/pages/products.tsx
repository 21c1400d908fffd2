/*
 * Shows the savings, jetton and hidden-jetton sections of the selected wallet inside a real native
 * stack. The app wrapper stands outermost, then the navigator, then the screen that reads the
 * account and hands its address down. The names in `elsewhere` become routes that share one
 * screen, so navigating to them from a section finds a target.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { registerRootComponent } from 'expo';
import '@/app/setUp';
import { ScrollView } from 'react-native';
import { App } from '@/app/App';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { JettonsHiddenComponent } from '@/screens/products/JettonsHiddenComponent';
import { JettonsProductComponent } from '@/screens/products/JettonsProductComponent';
import { SavingsProduct } from '@/screens/products/SavingsProduct';
import { useBlocksWatcher } from '@/sync/blocks/useBlocksWatcher';
import { useNavigationTheme, useTheme } from '@/ui/theme/ThemeProvider';
import { ElsewhereScreen, elsewhere } from './gallery/Elsewhere';

const Stack = createNativeStackNavigator();

/** The sections of the selected wallet, as home stacks them. */
function ProductsScreen() {
  useBlocksWatcher();
  const theme = useTheme();
  const account = useSelectedAccount();
  // The hooks stand above this return, so their order stays the same whether or not an account is
  // selected.
  if (!account) return null;
  return (
    <ScrollView
      style={{ backgroundColor: theme.backgroundPrimary }}
      contentContainerStyle={{ paddingVertical: 16, gap: 24 }}
    >
      <SavingsProduct address={account.address} pubKey={account.publicKey} />
      <JettonsProductComponent owner={account.address} />
      <JettonsHiddenComponent owner={account.address} />
    </ScrollView>
  );
}

/**
 * With `documentTitle` disabled, React Navigation leaves the browser's title alone when the route
 * changes.
 */
function Navigator() {
  return (
    <NavigationContainer theme={useNavigationTheme()} documentTitle={{ enabled: false }}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Products" component={ProductsScreen} />
        {elsewhere.map((name) => (
          <Stack.Screen key={name} name={name} component={ElsewhereScreen} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}

registerRootComponent(() => (
  <App>
    <Navigator />
  </App>
));
