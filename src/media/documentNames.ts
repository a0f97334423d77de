/** Every character that is neither a letter nor a digit of any script, "-", "_" nor "." becomes "_". */
export function sanitize(name: string): string {
  return name.replace(/[^\p{L}\p{N}._-]/gu, "_");
}

/** Phones refuse longer names than 255 bytes, and a Russian letter takes two. */
const MAX_NAME_BYTES = 200;
const bytesIn = (text: string) => new TextEncoder().encode(text).length;

/** A name that a downloaded file can be kept under. "." and ".." would name a folder. */
export function fileNameFor(name: string): string {
  const safe = sanitize(name);
  if (/^\.{0,2}$/.test(safe)) return "file";
  const extension = /\.[^.]{1,10}$/.exec(safe)?.[0] ?? "";
  const letters = [...safe.slice(0, safe.length - extension.length)].slice(0, MAX_NAME_BYTES);
  while (bytesIn(letters.join("") + extension) > MAX_NAME_BYTES) letters.pop();
  return letters.join("") + extension;
}

const actNumber = (number: string) => number.replace(/^АКТ-/, "");
const invoiceNumber = (number: string) => actNumber(number.replace(/^СЧ-/, ""));

export const actFileName = (number: string) => `АКТ-${actNumber(number)}.pdf`;
export const invoiceFileName = (number: string) => `СЧ-${invoiceNumber(number)}.pdf`;

// Under which names the platform offers its files: browsers ask for one in plain ASCII beside the real one.

const RUSSIAN = "абвгдеёжзийклмнопрстуфхцчшщъыьэюя";
const LATIN = "a b v g d e e zh z i y k l m n o p r s t u f h ts ch sh sch  y  e yu ya".split(" ");

function transliterated(text: string): string {
  return [...text]
    .map((character) => {
      const latin = LATIN[RUSSIAN.indexOf(character.toLowerCase())];
      if (latin !== undefined) return character === character.toLowerCase() ? latin : latin.toUpperCase();
      return /[A-Za-z0-9._-]/.test(character) ? character : "_";
    })
    .join("");
}

export const actFileNameAscii = (number: string) => `AKT-${transliterated(actNumber(number))}.pdf`;

const EXTENSIONS = new Map([
  ["application/pdf", "pdf"],
  ["image/jpeg", "jpg"],
  ["image/png", "png"],
  ["image/heic", "heic"],
  ["image/webp", "webp"],
]);

/** The act that a contractor has handed in. */
export function contractorActFileName(number: string, mime: string): { name: string; ascii: string } {
  const extension = EXTENSIONS.get(mime) ?? "bin";
  return {
    name: `АКТ-подрядчика-${actNumber(number)}.${extension}`,
    ascii: `AKT-podryadchika-${transliterated(actNumber(number))}.${extension}`,
  };
}

/** The header that names a file, after RFC 6266. */
export function contentDisposition(name: string, asciiName: string, kind = "attachment"): string {
  const encoded = encodeURIComponent(name).replace(
    /['()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
  return `${kind}; filename="${transliterated(asciiName)}"; filename*=UTF-8''${encoded}`;
}

export const actContentDisposition = (number: string) =>
  contentDisposition(actFileName(number), actFileNameAscii(number));

export const invoiceContentDisposition = (number: string) =>
  contentDisposition(invoiceFileName(number), `SCH-${transliterated(invoiceNumber(number))}.pdf`);
