import { numberError } from "@/model/text/decimals";

/** What stands under a quantity that can't be sent: parts are more than none, and no more than there are. */
export const quantityError = (text: string, most?: number): string | undefined =>
  numberError(text, { positive: true, ...(most !== undefined && { most }) });
