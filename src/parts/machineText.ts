import type { PartQuote } from "@/model/parts/quoteRecords";

/** The machine that parts are asked for; its model may not be known. */
export const machineText = ({ brand, model }: Pick<PartQuote, "brand" | "model">): string =>
  model ? `${brand} ${model}` : brand;
