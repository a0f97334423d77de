/** The most characters of the note that a new engineer gets when a request changes hands. */
export const HANDOVER_NOTE_MAX = 1000;
/** Marks the history entry of a reassignment; the handover note follows on the next line. */
export const REASSIGNMENT_HISTORY = "Переназначение исполнителя";
