import { type ServiceCampaignInput, serviceCampaignSchema } from "@/model/fleet/campaignBodies";
import { parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

export const NEW_BULLETIN = {
  title: "",
  brand: "",
  model: "",
  serialFrom: "",
  serialTo: "",
  dueOn: "",
  instructions: "",
};

export const bulletinLacks = (typed: Typed<keyof typeof NEW_BULLETIN>) => [
  tooShort(typed.title, 3, "название"),
  tooShort(typed.brand, 2, "марка"),
  !typed.model.trim() && !typed.serialFrom.trim() && !typed.serialTo.trim() && "модель или заводские номера",
  tooShort(typed.instructions, 10, "инструкция"),
];

export const serialError = (text: string): string | undefined =>
  text.trim() && !serviceCampaignSchema.shape.serialFrom.safeParse(text).success ? "До 24 цифр" : undefined;

/** What is wrong with the last number of the range, or with the range itself. */
export function rangeError({ serialFrom, serialTo }: Typed<"serialFrom" | "serialTo">): string | undefined {
  const [from, to] = [serialFrom.trim(), serialTo.trim()];
  if (from && !to) return "Укажите и последний номер";
  if (to && !from) return "Укажите и первый номер";
  if (serialError(from) || serialError(to)) return serialError(to);
  return BigInt(to) < BigInt(from) ? "Меньше первого номера" : undefined;
}

/** The bulletin as it is sent; none while something is missing or can't be read. */
export function bulletinBody(typed: Typed<keyof typeof NEW_BULLETIN>): ServiceCampaignInput | undefined {
  const { title, brand, instructions, model, serialFrom, serialTo, dueOn } = typed;
  return serviceCampaignSchema.safeParse({
    title,
    brand,
    instructions,
    model: model.trim() || undefined,
    serialFrom: serialFrom.trim() || undefined,
    serialTo: serialTo.trim() || undefined,
    // A text that is no day fails the check.
    dueOn: dueOn.trim() ? (parseDateInput(dueOn) ?? dueOn) : undefined,
  }).data;
}
