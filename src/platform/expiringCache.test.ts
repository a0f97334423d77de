/*
 * Tests the cache with room for two entries, enough to see which one gives way, and with a clock
 * that is moved by hand, so that no case has to wait.
 */
import { expect, test, vi } from "vitest";
import { LruCache } from "./expiringCache";

test.each([0, -1, 2.5, Number.NaN])("no cache of %d entries", (max) => {
  expect(() => new LruCache(max)).toThrow("LruCache: max — целое больше нуля");
});

test("the least recently used entry goes first", () => {
  const cache = new LruCache<string, number>(2);
  cache.set("a", 1);
  cache.set("b", 2);
  // Reading puts `a` behind `b`, so the third entry pushes out `b`.
  cache.get("a");
  cache.set("c", 3);
  expect([cache.get("a"), cache.get("b"), cache.get("c"), cache.size]).toEqual([1, undefined, 3, 2]);
});

test("reading does not prolong an entry's life, setting does", () => {
  let time = 0;
  const cache = new LruCache<string, number>(2, 1000, () => time);
  cache.set("a", 1);
  cache.set("b", 1);
  time = 999;
  expect(cache.get("a")).toBe(1);
  cache.set("b", 2);
  // An entry ends at the very millisecond: `a`, set at 0, is over at 1000, while `b`, set again at
  // 999, lasts until 1999.
  time = 1000;
  expect(cache.size).toBe(2);
  expect([cache.get("a"), cache.get("b")]).toEqual([undefined, 2]);
  expect(cache.size).toBe(1);
});

test("getOrSet makes a value once, also when it is undefined", () => {
  const cache = new LruCache<string, number | undefined>(2);
  const make = vi.fn(() => undefined);
  cache.getOrSet("a", make);
  cache.getOrSet("a", make);
  expect(make).toHaveBeenCalledOnce();
});
