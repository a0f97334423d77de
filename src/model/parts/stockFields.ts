import { z } from "zod";
import { fromText } from "../server/bodyFields";

// The field forms that the stock's bodies and records share.

const HUNDREDTHS = "До двух знаков после запятой";

/** More than nothing, in hundredths at the finest. */
export const stockQuantity = z
  .number()
  .positive()
  .max(9_999_999_999.99)
  .refine((value) => Math.abs(value * 100 - Math.round(value * 100)) < 0.001, HUNDREDTHS);

export const MOVED_MAX = 1_000_000;

/** A quantity that one operation moves. */
export const movedQuantity = z.number().positive().max(MOVED_MAX).multipleOf(0.01, HUNDREDTHS);

/** A quantity of a line of goods, which forms may send as text. */
export const lineQuantity = fromText(z.number().positive("Количество больше нуля").max(MOVED_MAX));

/** A number of a multipart form, with a point or a comma. */
export const decimalText = z
  .string()
  .trim()
  .regex(/^\d{1,10}([.,]\d{1,2})?$/, "Укажите число, до двух знаков после запятой")
  .transform((text) => Number(text.replace(",", ".")));

export const stockReason = z.string().trim().min(3, "Не короче 3 символов").max(500);

export const writtenReason = z.string().trim().min(3, "Напишите причину").max(500);

const lotCode = z.string().trim().min(1).max(100);

/** A lot's code in the form by which lots are compared. It can be longer than the code as typed. */
export const stockLotCodeSchema = lotCode
  .overwrite((code) => code.normalize("NFKC").replace(/\s/g, "").toUpperCase())
  .pipe(lotCode);
