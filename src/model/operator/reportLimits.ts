/** Photos that an operator attaches to a breakdown report, or to what he found before his shift. */
export const OPERATOR_REPORT_MAX_PHOTOS = 5;

/** The shortest and the longest description of a breakdown. */
export const REPORT_LENGTH = { min: 5, max: 2000 } as const;
