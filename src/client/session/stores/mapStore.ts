const databaseName = "quellmark-maps-v1";
const storeName = "blobs";
const metaKey = "__meta__";
const capacity = 700 * 1024 * 1024;
/** A busy store lets readers wait until it has written. By then a file has been fetched, too. */
const patienceMs = 10_000;
/** Of all readers together. It begins anew once the store has answered one of them. */
let tooLate: Promise<null> | null = null;

interface StoreMeta {
  /** The build that the files belong to. */
  gitCommit: string;
  totalBytes: number;
}

/** A build has its own maps: those of another one would tear a match apart. */
export function buildCommit(): string {
  return globalThis.GIT_COMMIT || "APP";
}

/** Null for what is not there, belongs to another build, or does not come. */
export function readMapCacheEntry(
  directory: string,
  file: string,
  commit = buildCommit(),
): Promise<Uint8Array<ArrayBuffer> | null> {
  const entry = readEntry(directory, file, commit).finally(() => {
    tooLate = null;
  });
  tooLate ??= new Promise((resolve) => setTimeout(resolve, patienceMs, null));
  return Promise.race([entry, tooLate]);
}

async function readEntry(
  directory: string,
  file: string,
  commit: string,
): Promise<Uint8Array<ArrayBuffer> | null> {
  try {
    const content = await withStore("readonly", async (store) => {
      const meta = await readMeta(store);
      return meta?.gitCommit === commit ? settled(store.get(`${directory}/${file}`)) : null;
    });
    if (content instanceof Blob) return new Uint8Array(await content.arrayBuffer());
    return content instanceof ArrayBuffer ? new Uint8Array(content) : null;
  } catch {
    return null;
  }
}

/** Answers whether the file is in the store now. */
export async function writeMapCacheEntry(
  directory: string,
  file: string,
  content: Uint8Array<ArrayBuffer> | Blob,
  commit = buildCommit(),
): Promise<boolean> {
  const size = content instanceof Blob ? content.size : content.length;
  if (!hasDatabase() || size === 0) return false;
  // A copy of exactly these bytes, which may be part of something larger.
  const copy = content instanceof Blob ? content : new Uint8Array(content).buffer;
  return withStore("readwrite", async (store) => {
    let meta = await readMeta(store);
    if (meta?.gitCommit !== commit) {
      store.clear();
      meta = { gitCommit: commit, totalBytes: 0 };
    }
    const totalBytes = meta.totalBytes + size;
    if (totalBytes > capacity) {
      console.warn("[MapPrefetch] cache size cap reached, skipping write");
      return false;
    }
    store.put(copy, `${directory}/${file}`);
    store.put({ gitCommit: commit, totalBytes } satisfies StoreMeta, metaKey);
    return true;
  });
}

export async function hasCachedMapFiles(
  directory: string,
  files: readonly string[],
  commit = buildCommit(),
): Promise<boolean> {
  try {
    return await withStore("readonly", async (store) => {
      const meta = await readMeta(store);
      const counts = await Promise.all(
        files.map((file) => settled(store.count(`${directory}/${file}`))),
      );
      return meta?.gitCommit === commit && counts.every((count) => count > 0);
    });
  } catch {
    return false;
  }
}

export async function clearMapCache(): Promise<void> {
  if (hasDatabase()) await withStore("readwrite", async (store) => void store.clear());
}

/** Whether files that are fetched now will still be there for a match. */
export function hasMapStore(): boolean {
  return hasDatabase() && buildCommit() !== "DEV";
}

/** Some embedded pages have none. */
function hasDatabase(): boolean {
  return globalThis.indexedDB !== undefined;
}

function readMeta(store: IDBObjectStore): Promise<StoreMeta | undefined> {
  return settled<StoreMeta | undefined>(store.get(metaKey));
}

/** Everything that `work` does happens at once, or not at all. */
async function withStore<Result>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => Promise<Result>,
): Promise<Result> {
  const database = await openDatabase();
  try {
    const transaction = database.transaction(storeName, mode);
    const completed = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    const [result] = await Promise.all([work(transaction.objectStore(storeName)), completed]);
    return result;
  } finally {
    database.close();
  }
}

function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(databaseName, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(storeName);
  return settled(request);
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error("idb open failed"));
  });
}
