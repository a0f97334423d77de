export const BRAND_ORANGE = "#E26C14";
export const BRAND_INK = "#1F2125";

const K = "M0 0L17 0L17 29L40.9 0L62 0L35.6 32.4L64.7 72L43.7 72L24.2 45.2L17 54L17 72L0 72Z";

/** The product's name in the brand's letters: the first one and the bar under the word are always orange. */
export const WORDMARK = {
  width: 427,
  height: 100,
  first: K,
  rest: [
    // А
    "M71.4 72L96.3 0L115.5 0L140.4 72L122 72L117.3 58L94.5 58L89.8 72ZM99.1 44.4L112.7 44.4L105.9 24.2Z",
    // Л
    "M145.9 72L158.4 0L206.9 0L206.9 72L189.9 72L189.9 14.5L172.9 14.5L163.1 72Z",
    // В
    "M218.4 0L253.4 0Q274.9 0 274.9 19Q274.9 30 265.9 34.3Q278.4 38.5 278.4 51.5Q278.4 72 255.9 72L218.4 72ZM235.4 13.6L235.4 28.6L250.9 28.6Q257.9 28.6 257.9 21.1Q257.9 13.6 250.9 13.6ZM235.4 41.6L235.4 58.4L252.4 58.4Q261 58.4 261 50Q261 41.6 252.4 41.6Z",
    // О
    "M359.4 36Q359.4 50.9 348.6 61.5Q337.7 72 322.4 72Q307.1 72 296.2 61.5Q285.4 50.9 285.4 36Q285.4 21.1 296.2 10.5Q307.1 0 322.4 0Q337.7 0 348.6 10.5Q359.4 21.1 359.4 36ZM341.8 36Q341.8 27.5 336.1 21.4Q330.4 15.4 322.4 15.4Q314.4 15.4 308.7 21.4Q303 27.5 303 36Q303 44.5 308.7 50.6Q314.4 56.6 322.4 56.6Q330.4 56.6 336.1 50.6Q341.8 44.5 341.8 36Z",
    // Р
    "M369.1 0L402.1 0Q426.1 0 426.1 24.6Q426.1 49.2 402.1 49.2L386.1 49.2L386.1 72L369.1 72ZM386.1 14.2L386.1 35L400.1 35Q408.7 35 408.7 24.6Q408.7 14.2 400.1 14.2Z",
  ].join(""),
  bar: { x: 0, y: 88, width: 265, height: 12, rx: 6 },
};

/** The first letter over a short bar, in a square of 100 × 100. */
export const ICON = {
  letter: K,
  letterTransform: "translate(29.33 20) scale(0.6389)",
  bar: { x: 28, y: 72, width: 44, height: 8, rx: 4 },
};

/** The whole wordmark as an SVG document; `color` is that of the letters after the first. */
export function wordmarkSvg(color: string, height: number): string {
  const { width, height: full, first, rest, bar } = WORDMARK;
  const drawn = [
    element("path", { d: first, fill: BRAND_ORANGE }),
    element("path", { d: rest, fill: color }),
    element("rect", { ...bar, fill: BRAND_ORANGE }),
  ].join("");
  const size = `width="${((width * height) / full).toFixed(1)}" height="${height}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${width} ${full}">${drawn}</svg>`;
}

/** The icon's two elements, for the caller's own square. */
export function iconGlyphs(letterColor: string, barColor: string): string {
  const { letter, letterTransform, bar } = ICON;
  return (
    element("path", { d: letter, transform: letterTransform, fill: letterColor }) +
    element("rect", { ...bar, fill: barColor })
  );
}

function element(name: string, attributes: Record<string, string | number>): string {
  const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`);
  return `<${name}${written.join("")}/>`;
}
