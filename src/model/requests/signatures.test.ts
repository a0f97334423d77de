/*
 * Pins how drawn strokes become path text, when a received path is rendered again, and which
 * messages a bad signature gets.
 */
import { expect, test } from "vitest";
import { customerSignatureSchema, normalizeSignaturePath, SIGNATURE_BOX, strokesToPath } from "./signatures";

test("strokes are fitted into the box and thinned out", () => {
  const strokes = [
    [
      { x: 10, y: 20 },
      { x: 10.2, y: 20.1 },
      { x: 15, y: 25.25 },
    ],
    [],
    [{ x: 100, y: 50 }],
  ];
  // The scale is min(600/300, 200/100) = 2, so (10, 20) becomes 20 40. The second point lies about
  // 0.45 units away, under the least distance of 1, and is dropped. The empty stroke writes
  // nothing.
  expect(strokesToPath(strokes, { width: 300, height: 100 })).toBe("M20 40 L30 50.5 M200 100");
  expect(strokesToPath([[{ x: -5, y: 300 }]], { width: 300, height: 300 })).toBe("M200 200");
});

test("a dense drawing is coarsened until it is short enough", () => {
  const scribble = Array.from({ length: 9000 }, (_, i) => ({ x: (i * 1.7) % 600, y: (i * 0.9) % 200 }));
  const path = strokesToPath([scribble], SIGNATURE_BOX);
  expect(path.length).toBeLessThanOrEqual(38_000);
  // Whole units show that the first two passes, which keep tenths, were still too long.
  expect(path).not.toContain(".");
});

/**
 * Seven commands, so that one M in front makes exactly the eight that a signature needs.
 */
const TAIL = "L20 30 L40 30 L60 30 L80 30 L100 30 L120 30 L140 30";

test("only a path that leaves the box to the left or above is rendered anew", () => {
  expect(normalizeSignaturePath(`M-5 10 ${TAIL}`)).toBe(`M0 10 ${TAIL}`);
  // Passing the right edge alone does not cause a new rendering.
  expect(normalizeSignaturePath("M700 10")).toBe("M700 10");
  expect(normalizeSignaturePath("M-5 10 Z")).toBe("M-5 10 Z");
});

test.each([
  [{ signerName: " Ли ", path: `M-5 10 ${TAIL}` }, ["Укажите ФИО подписавшего"]],
  [{ signerName: "Иванов", path: "M1 1 L2 2" }, ["Распишитесь полностью, а не точкой"]],
  [{ signerName: "Иванов", path: `M5 10\n${TAIL}` }, ["Подпись повреждена — распишитесь ещё раз"]],
  [
    { signerName: "Иванов", path: `${"x".repeat(40_001)}` },
    [
      "Подпись слишком сложная — очистите и распишитесь ещё раз",
      "Подпись повреждена — распишитесь ещё раз",
      "Распишитесь полностью, а не точкой",
    ],
  ],
])("signature %#", (signature, messages) => {
  const { error } = customerSignatureSchema.safeParse(signature);
  expect(error?.issues.map(({ message }) => message)).toEqual(messages);
});
