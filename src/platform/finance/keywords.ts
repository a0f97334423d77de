import { LruCache } from "../expiringCache";

/** The words of a text by their stems, in the order in which they first occur. */
export type KeywordMap = ReadonlyMap<string, string>;

/** Russian endings begin after about so many letters. */
export const STEM_LENGTH = 6;
const SHORTEST_WORD = 4;
const SHORTEST_NUMBER = 3;

const stem = (word: string): string => word.slice(0, STEM_LENGTH);

/** Said of every repair, so they tell nothing about one. */
export const STOP_WORDS = (
  "после перед через когда также очень нужно надо было была были будет есть этого этот того тоже " +
  "работы работает рабочий заявка просьба прошу срочно машина техника объект сделать проверить посмотреть " +
  "ремонт замена заменить гарантия гарантийный неисправность поломка плановое требуется состояние " +
  "выполнить выполнены полностью"
).split(" ");
const STOPPED = new Set(STOP_WORDS.map(stem));

/** Words for one thing. The first group with a prefix that fits counts. */
export const SYNONYM_GROUPS: readonly { word: string; prefixes: readonly string[] }[] = [
  { word: "двигатель", prefixes: ["двигат", "мотор", "двс", "движок"] },
  { word: "запуск", prefixes: ["заводит", "завелс", "завест", "запуск", "запуст", "стартер"] },
  { word: "перегрев", prefixes: ["перегр", "греет", "грелс", "нагрев", "кипит", "закипа"] },
  { word: "течь", prefixes: ["течь", "течет", "текут", "потек", "подтек", "протек", "утечк"] },
  { word: "рукав", prefixes: ["рукав", "шланг", "рвд", "патруб"] },
  { word: "поворот", prefixes: ["поворо", "поворач", "вращ", "крутит", "кручен"] },
  { word: "подъем", prefixes: ["подъем", "подним", "поднят", "подьем"] },
  { word: "тормоз", prefixes: ["тормоз"] },
  { word: "копание", prefixes: ["копае", "копан", "копат"] },
  { word: "дымит", prefixes: ["дым"] },
  { word: "гидравлика", prefixes: ["гидравл", "гидросист", "гидробак", "гидромасл"] },
  { word: "ограничитель", prefixes: ["ограни", "опн", "огп"] },
  { word: "коробка", prefixes: ["коробк", "кпп"] },
  { word: "кузов", prefixes: ["кузов"] },
];

function canonical(token: string): string {
  const group = SYNONYM_GROUPS.find(({ prefixes }) => prefixes.some((prefix) => token.startsWith(prefix)));
  return group?.word ?? token;
}

/** As names are compared: "Гидро-насос " is "гидронасос". */
const lowered = (text: string): string => text.toLowerCase().replaceAll("ё", "е");

export const normalName = (text: string | null | undefined): string =>
  lowered(text ?? "").replace(/[^a-zа-я0-9]/g, "");

export function parseKeywords(text: string): KeywordMap {
  const found = new Map<string, string>();
  for (const token of lowered(text).split(/[^a-zа-я0-9-]+/)) {
    const word = canonical(token.replace(/^-+|-+$/g, ""));
    const isNumber = /\d/.test(word) && word.length >= SHORTEST_NUMBER;
    const key = isNumber ? word : stem(word);
    const counts = isNumber || (word.length >= SHORTEST_WORD && !STOPPED.has(key));
    if (counts && !found.has(key)) found.set(key, word);
  }
  return found;
}

/** The same requests are compared again and again. */
export const keywordCache = new LruCache<string, KeywordMap>(5000);

export const keywords = (text: string): KeywordMap => keywordCache.getOrSet(text, () => parseKeywords(text));
