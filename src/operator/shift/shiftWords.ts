export const NO_SHIFT = "Смена не идёт — начните смену на главной.";

/** What is said when the phone has no room for a mark. */
export const NOT_KEPT = [
  "Не отмечено",
  "Не удалось сохранить на телефоне. Проверьте свободную память и повторите.",
] as const;
