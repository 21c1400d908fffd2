/**
 * The country of the app store account: three letters on iOS, two on Android, empty where there is none. Raises when
 * the store can't be reached. Nothing else of the purchase library is used, and it loads only here.
 */
export async function askStoreFront(): Promise<string> {
  const { initConnection, getStorefront, endConnection } = await import('expo-iap');
  await initConnection();
  try {
    return await getStorefront();
  } finally {
    await endConnection();
  }
}
