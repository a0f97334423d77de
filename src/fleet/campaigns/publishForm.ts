import { type ServiceCampaignInput, serviceCampaignSchema } from "@/model/fleet/campaignBodies";
import { parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";

export const NEW_BULLETIN = {
  title: "",
  brand: "",
  model: "",
  serialFrom: "",
  serialTo: "",
  dueOn: "",
  instructions: "",
};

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
