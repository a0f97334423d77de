import { readNumber } from "@/model/text/decimals";

// Sums and quantities of claims may be typed in groups: "1 500,50".

export const readGrouped = (text: string): number | null | undefined => readNumber(text, { blanks: true });
