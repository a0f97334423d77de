/** Whether the platform takes the text as a reason. */
export const isReason = (text: string): boolean => text.trim().length >= 3;
