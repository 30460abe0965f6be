import { wait } from "../../foundation/wait";

const databaseName = "quellmark-maps-v1";
const storeName = "blobs";
const metaKey = "__meta__";
const capacity = 700 * 1024 * 1024;
/** A read has to wait for running writes. After this time, downloading the file is faster. */
const readTimeoutMs = 10_000;
/** Shared by all reads at the same time, and started again after one of them has finished. */
let readTimeout: Promise<null> | null = null;

interface StoreMeta {
  /** The build to which the files belong. */
  gitCommit: string;
  totalBytes: number;
}

/** Maps may differ between builds, and all players of a match need the same one. */
export function buildCommit(): string {
  return globalThis.GIT_COMMIT || "APP";
}

/** Returns null if the file is missing, belongs to another build, or can't be read in time. */
export function readMapCacheEntry(
  directory: string,
  file: string,
  commit = buildCommit(),
): Promise<Uint8Array<ArrayBuffer> | null> {
  const entry = readEntry(directory, file, commit).finally(() => {
    readTimeout = null;
  });
  readTimeout ??= wait(readTimeoutMs).then(() => null);
  return Promise.race([entry, readTimeout]);
}

async function readEntry(
  directory: string,
  file: string,
  commit: string,
): Promise<Uint8Array<ArrayBuffer> | null> {
  try {
    const content = await withStore("readonly", async (store) => {
      const meta = await readMeta(store);
      return meta?.gitCommit === commit ? resultOf(store.get(`${directory}/${file}`)) : null;
    });
    if (content instanceof Blob) return new Uint8Array(await content.arrayBuffer());
    return content instanceof ArrayBuffer ? new Uint8Array(content) : null;
  } catch {
    return null;
  }
}

/** Returns whether the file was stored. */
export async function writeMapCacheEntry(
  directory: string,
  file: string,
  content: Uint8Array<ArrayBuffer> | Blob,
  commit = buildCommit(),
): Promise<boolean> {
  const size = content instanceof Blob ? content.size : content.length;
  if (!hasDatabase() || size === 0) return false;
  // Copies only these bytes, because they may be a part of a larger buffer.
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
        files.map((file) => resultOf(store.count(`${directory}/${file}`))),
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

/** Whether downloaded map files can be stored for later matches. */
export function hasMapStore(): boolean {
  return hasDatabase() && buildCommit() !== "DEV";
}

/** Some web views have no `indexedDB`. */
function hasDatabase(): boolean {
  return globalThis.indexedDB !== undefined;
}

function readMeta(store: IDBObjectStore): Promise<StoreMeta | undefined> {
  return resultOf<StoreMeta | undefined>(store.get(metaKey));
}

/** All changes by `work` belong to one transaction: either all are stored, or none. */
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
  return resultOf(request);
}

function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error("idb open failed"));
  });
}
