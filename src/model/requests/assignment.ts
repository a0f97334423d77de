/** The most characters of the note that a new engineer gets when a request changes hands. */
export const HANDOVER_NOTE_MAX = 1000;
