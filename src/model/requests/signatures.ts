import { z } from "zod";
import { instant } from "../server/fields";

/** The units of a signature's path. */
export const SIGNATURE_BOX = { width: 600, height: 200 } as const;

/** Strokes as vector path text in the box: "M12 40.5 L30 50 M200 100". */
export type SignaturePath = string;

export interface Point {
  x: number;
  y: number;
}
interface Size {
  width: number;
  height: number;
}

/** The longest path that is made, and the longest that is taken. */
const PATH_TARGET = 38_000;
const PATH_MAX = 40_000;
const MIN_COMMANDS = 8;

export const PATH_PATTERN = /^M[\d. ML]*$/;

export function isSignaturePath(text: string): boolean {
  return PATH_PATTERN.test(text);
}

/** The least distance between points and the fractions of a unit, from fine to coarse. */
const PASSES = [
  [1, 10],
  [2, 10],
  [3, 1],
  [5, 1],
  [8, 1],
  [13, 1],
] as const;

function thinned(stroke: readonly Point[], distance: number): Point[] {
  const kept: Point[] = [];
  stroke.forEach((point, place) => {
    const last = kept.at(-1);
    const far = !last || Math.hypot(point.x - last.x, point.y - last.y) >= distance;
    if (far || place === stroke.length - 1) kept.push(point);
  });
  return kept;
}

function render(strokes: readonly Point[][], distance: number, fractions: number): SignaturePath {
  const units = (value: number) => Math.round(value * fractions) / fractions;
  return strokes
    .flatMap((stroke) =>
      thinned(stroke, distance).map(({ x, y }, place) => `${place ? "L" : "M"}${units(x)} ${units(y)}`),
    )
    .join(" ");
}

const within = (value: number, max: number) => Math.min(Math.max(value, 0), max);

/** Fits the strokes drawn on a surface into the box and coarsens them until the text is short enough. */
export function strokesToPath(
  strokes: readonly (readonly Point[])[],
  { width, height }: Size,
): SignaturePath {
  const scale = Math.min(SIGNATURE_BOX.width / width, SIGNATURE_BOX.height / height);
  const left = (SIGNATURE_BOX.width - width * scale) / 2;
  const top = (SIGNATURE_BOX.height - height * scale) / 2;
  const fitted = strokes.map((stroke) =>
    stroke.map(({ x, y }) => ({
      x: within(x, width) * scale + left,
      y: within(y, height) * scale + top,
    })),
  );
  let path = "";
  for (const [distance, fractions] of PASSES) {
    path = render(fitted, distance, fractions);
    if (path.length <= PATH_TARGET) break;
  }
  return path;
}

/** Renders a path anew that is too long or leaves the box; any other text stays as it is. */
export function normalizeSignaturePath(text: string): string {
  if (/[^ML\d.\s-]/.test(text)) return text;
  if (!text.includes("-") && text.length <= PATH_TARGET) return text;
  const strokes: Point[][] = [];
  for (const [, command, x, y] of text.matchAll(/([ML])\s*(-?[\d.]+)\s+(-?[\d.]+)/g)) {
    const point = { x: Number(x), y: Number(y) };
    const stroke = strokes.at(-1);
    if (command === "M" || !stroke) strokes.push([point]);
    else stroke.push(point);
  }
  return strokesToPath(strokes, SIGNATURE_BOX);
}

const ONLY_A_DOT = "Распишитесь полностью, а не точкой";

/** What is wrong with a drawn path that is too little to be a signature. */
export const signatureError = (path: SignaturePath): string | undefined =>
  (path.match(/[ML]/g) ?? []).length < MIN_COMMANDS ? ONLY_A_DOT : undefined;

/** The customer's signature that a completion carries. */
export const customerSignatureSchema = z.object({
  signerName: z.string().trim().min(3, "Укажите ФИО подписавшего").max(200),
  path: z
    .string()
    .overwrite(normalizeSignaturePath)
    .max(PATH_MAX, "Подпись слишком сложная — очистите и распишитесь ещё раз")
    .regex(PATH_PATTERN, "Подпись повреждена — распишитесь ещё раз")
    .refine((path) => !signatureError(path), ONLY_A_DOT),
});
export type CustomerSignature = z.infer<typeof customerSignatureSchema>;

/** The same signature in the request's record. */
export const customerSignatureDtoSchema = z.strictObject({
  signerName: z.string().min(1),
  path: z.string(),
  signedAt: instant,
});
