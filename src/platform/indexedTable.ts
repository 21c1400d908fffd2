/** One table of an IndexedDB database; in memory where there is none (unit tests, scripts). */
export interface Table<Value> {
  get(key: string): Promise<Value | undefined>;
  set(key: string, value: Value): Promise<void>;
  delete(key: string): Promise<void>;
}

export function openTable<Value>(databaseName: string, tableName: string): Table<Value> {
  // Each call then gets a map of its own, even for the same names.
  if (typeof indexedDB === 'undefined') return inMemory();

  let database: Promise<IDBDatabase> | undefined;
  const open = () => {
    const request = indexedDB.open(databaseName, 1);
    // Runs only when the browser has no such database yet. As the version stays 1, a second table
    // name for an existing database would never be created.
    request.onupgradeneeded = () => request.result.createObjectStore(tableName);
    return new Promise<IDBDatabase>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  };
  // `step` must make its request at once, without waiting: a transaction with nothing to do
  // commits by itself.
  const run = async <Result>(mode: IDBTransactionMode, step: (table: IDBObjectStore) => IDBRequest<Result>) => {
    // The promise is kept, not its result, so calls that come together share one opening.
    database ??= open();
    try {
      const transaction = (await database).transaction(tableName, mode);
      const request = step(transaction.objectStore(tableName));
      // Only then it is stored.
      return await new Promise<Result>((resolve, reject) => {
        transaction.oncomplete = () => resolve(request.result);
        // A failed request that nobody handles aborts its transaction, so its error arrives here
        // too.
        transaction.onabort = () => reject(transaction.error);
      });
    } catch (error) {
      // The browser may close a database at any time: the next call opens it again.
      database = undefined;
      throw error;
    }
  };
  return {
    get: (key) => run<Value | undefined>('readonly', (table) => table.get(key)),
    // `put` answers with the key, which `void` drops.
    set: async (key, value) => void (await run('readwrite', (table) => table.put(value, key))),
    delete: (key) => run('readwrite', (table) => table.delete(key)),
  };
}

function inMemory<Value>(): Table<Value> {
  const values = new Map<string, Value>();
  return {
    get: async (key) => values.get(key),
    set: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
  };
}
