import type { CodeOf } from "@/model/text/codes";

/** In the order in which pickers offer them. */
export const PART_UNITS = ["шт", "л", "компл", "м", "кг"] as const;
export type PartUnit = CodeOf<typeof PART_UNITS>;
