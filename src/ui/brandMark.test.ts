/*
 * Checks the SVG markup as text, without rendering it, and then the extreme coordinates of the
 * outlines themselves.
 */
import { expect, test } from "vitest";
import { iconGlyphs, WORDMARK, wordmarkSvg } from "./brandMark";

/**
 * Finds only elements that close themselves and have their fill last, so the order of the
 * attributes counts.
 */
const drawn = (markup: string) =>
  [...markup.matchAll(/<(path|rect)[^>]* fill="([^"]+)"\/>/g)].map(([, name, fill]) => `${name} ${fill}`);

test("the wordmark's size, and its colour on the later letters only", () => {
  const svg = wordmarkSvg("#123456", 46);
  expect(svg).toMatch(/^<svg xmlns="[^"]+" width="196\.4" height="46" viewBox="0 0 427 100">.*<\/svg>$/);
  expect(drawn(svg)).toEqual(["path #E26C14", "path #123456", "rect #E26C14"]);
  expect(wordmarkSvg("#123456", 100)).toContain('width="427.0"');
});

test("the icon's elements", () => {
  expect(drawn(iconGlyphs("#111111", "#222222"))).toEqual(["path #111111", "rect #222222"]);
});

test.each([
  ["first", 0, 64.7],
  ["rest", 71.4, 426.1],
] as const)("the outline of %s keeps to its frame", (part, left, right) => {
  // The outlines use only absolute M, L and Q, so numbers alternate between x and y; an H or V
  // would shift the pairs.
  const numbers = WORDMARK[part].match(/[\d.]+/g)!.map(Number);
  const xs = numbers.filter((_, index) => index % 2 === 0);
  const ys = numbers.filter((_, index) => index % 2 === 1);
  expect([Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)]).toEqual([left, right, 0, 72]);
});
