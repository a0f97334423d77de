export interface Question {
  title: string;
  text?: string;
  yes: string;
  no?: string;
  destructive?: boolean;
}

/** For so long after a dialog has opened, a tap on it is the second one of a double tap: it answers nothing. */
export const SECOND_TAP_MS = 350;
