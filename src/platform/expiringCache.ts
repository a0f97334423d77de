interface Entry<V> {
  value: V;
  expiresAt: number;
}

/** A bounded map that drops what was not used for longest, and what is older than `ttlMs` when that is set. */
export class LruCache<K, V> {
  /** From least to most recently used. */
  readonly #entries = new Map<K, Entry<V>>();

  constructor(
    readonly max: number,
    readonly ttlMs = 0,
    readonly now: () => number = () => Date.now(),
  ) {
    if (!Number.isInteger(max) || max < 1) throw new Error("LruCache: max — целое больше нуля");
  }

  /** Expired entries count until a read meets them. */
  get size(): number {
    return this.#entries.size;
  }

  get(key: K): V | undefined {
    return this.#find(key)?.value;
  }

  set(key: K, value: V): void {
    this.#entries.delete(key);
    const expiresAt = this.ttlMs ? this.now() + this.ttlMs : Number.POSITIVE_INFINITY;
    this.#entries.set(key, { value, expiresAt });
    const [oldest] = this.#entries.keys();
    if (this.#entries.size > this.max) this.#entries.delete(oldest as K);
  }

  getOrSet(key: K, make: () => V): V {
    const found = this.#find(key);
    if (found) return found.value;
    const value = make();
    this.set(key, value);
    return value;
  }

  clear(): void {
    this.#entries.clear();
  }

  #find(key: K): Entry<V> | undefined {
    const entry = this.#entries.get(key);
    if (!entry) return undefined;
    this.#entries.delete(key);
    if (entry.expiresAt <= this.now()) return undefined;
    this.#entries.set(key, entry);
    return entry;
  }
}
