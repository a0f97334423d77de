import { z } from "zod";
import { instant } from "../server/fields";

/** The customer's rating of a request. */
export const customerRatingDtoSchema = z.strictObject({
  score: z.int().min(1).max(5),
  comment: z.string().nullable(),
  createdAt: instant,
});
export type CustomerRating = z.infer<typeof customerRatingDtoSchema>;
