import { strictly } from '@/platform/pageView/scripts';

/** Tries a page's local storage, and tells its keys and size. The mere look at it may raise. */
export const checkLocalStorageScript = `${strictly(`
var data = { name: 'localStorageStatus', isAvailable: false, isObjectAvailable: false, keys: [], totalSizeBytes: 0 };
try {
  var storage = window.localStorage;
  if (!storage) throw new Error('localStorage object is not available');
  data.isObjectAvailable = true;
  storage.setItem('localStorageTest', 'test');
  var isAvailable = storage.getItem('localStorageTest') === 'test';
  storage.removeItem('localStorageTest');

  var keys = [];
  var characters = 0;
  for (var index = 0; index < storage.length; index++) {
    var key = storage.key(index);
    if (key === null) continue;
    keys.push(key);
    characters += key.length + (storage.getItem(key) || '').length;
  }
  data.isAvailable = isAvailable;
  data.keys = keys;
  data.totalSizeBytes = 2 * characters;
} catch (error) {
  data.error = String((error && error.message) || error);
}
window.ReactNativeWebView.postMessage(JSON.stringify({ data: data }));`)}true;`;
