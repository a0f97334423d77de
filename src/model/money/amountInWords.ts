/*
 * Spells a sum in kopecks as Russian words for the roubles and digits for the kopecks. The roubles
 * are cut into groups of three digits, from trillions down, and each group is worded from the same
 * tables.
 */
import { plural } from "../text/texts";

type Forms = readonly [one: string, few: string, many: string];

/** Words by the digit or number they stand for; 0 is not spoken. */
const numerals = (words: string) => ["", ...words.split(" ")];

const HUNDREDS = numerals("сто двести триста четыреста пятьсот шестьсот семьсот восемьсот девятьсот");
const TENS = numerals("десять двадцать тридцать сорок пятьдесят шестьдесят семьдесят восемьдесят девяносто");
const ONES = numerals(
  "один два три четыре пять шесть семь восемь девять десять одиннадцать двенадцать тринадцать четырнадцать пятнадцать шестнадцать семнадцать восемнадцать девятнадцать",
);
/**
 * Тысяча is feminine, so only 1 and 2 differ: "одна тысяча", "две тысячи".
 */
const FEMININE_ONES = ["", "одна", "две", ...ONES.slice(3)];

/**
 * Largest first, since the words are joined in this order. The last group has no forms because the
 * currency word is added by amountInWords.
 */
const GROUPS: { size: number; forms?: Forms; ones: string[] }[] = [
  { size: 1e12, forms: ["триллион", "триллиона", "триллионов"], ones: ONES },
  { size: 1e9, forms: ["миллиард", "миллиарда", "миллиардов"], ones: ONES },
  { size: 1e6, forms: ["миллион", "миллиона", "миллионов"], ones: ONES },
  { size: 1e3, forms: ["тысяча", "тысячи", "тысяч"], ones: FEMININE_ONES },
  { size: 1, ones: ONES },
];

function integerInWords(amount: number): string {
  const words = GROUPS.flatMap(({ size, forms, ones }) => {
    const value = Math.floor(amount / size) % 1000;
    // An empty group must not leave its name behind: 1 000 000 is "один миллион", without "тысяч".
    if (value === 0) return [];
    const rest = value % 100;
    return [
      HUNDREDS[Math.floor(value / 100)],
      ...(rest < 20 ? [ones[rest]] : [TENS[Math.floor(rest / 10)], ones[rest % 10]]),
      forms && plural(value, ...forms),
    ];
  });
  // Drops the empty words of zero digits and the absent forms; if nothing is left, the number was
  // 0.
  return words.filter(Boolean).join(" ") || "ноль";
}

/** The sum to pay on an act: "Сто двадцать три рубля 45 копеек". The sign is not written. */
export function amountInWords(kopecks: number): string {
  const amount = Math.abs(kopecks);
  const roubles = Math.floor(amount / 100);
  const rest = amount % 100;
  const words = integerInWords(roubles);
  return [
    words.charAt(0).toUpperCase() + words.slice(1),
    plural(roubles, "рубль", "рубля", "рублей"),
    String(rest).padStart(2, "0"),
    plural(rest, "копейка", "копейки", "копеек"),
  ].join(" ");
}
