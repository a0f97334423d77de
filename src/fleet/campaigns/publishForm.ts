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
  !typed.model.trim() && !(typed.serialFrom.trim() && typed.serialTo.trim()) && "модель или заводские номера",
  tooShort(typed.instructions, 10, "инструкция"),
];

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
