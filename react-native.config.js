// The phone wallet's library needs a kit of Google's that only card issuers get, and Android builds nothing without it.
const unlinked = { platforms: { android: null, ios: null } };

export default {
  dependencies: process.env.EXPO_PUBLIC_WALLET_PAY ? {} : { '@expensify/react-native-wallet': unlinked },
};
