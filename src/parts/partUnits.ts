/** In the order in which pickers offer them. */
export const PART_UNITS = ["шт", "л", "компл", "м", "кг"] as const;
