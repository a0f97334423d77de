import type { PickedPhoto } from "@/media/takePhoto";
import {
  CAMPAIGN_OUTCOME_LABELS,
  CAMPAIGN_OUTCOMES,
  type CampaignMachine,
  type CampaignOutcome,
} from "@/model/fleet/campaigns";
import { type FormStore, formStore, type Store } from "@/ui/formStore";
import type { QueuedInspection } from "./inspectionOutbox";

/** The result of a machine's check while it is written. */
export interface ResultForm {
  texts: FormStore<"outcome" | "note" | "measurement">;
  photos: Store<{ picked: readonly PickedPhoto[] }>;
  /** The machine with the stored result that its author has seen. */
  seen: CampaignMachine;
}

/** A machine under repair is mended once the repair is closed, and not before. */
export function allowedOutcomes({ repair }: CampaignMachine): CampaignOutcome[] {
  return CAMPAIGN_OUTCOMES.filter(
    (outcome) => !repair || outcome === "NEEDS_REPAIR" || (outcome === "FIXED" && repair.status === "CLOSED"),
  );
}

export const outcomeOptions = (machine: CampaignMachine) =>
  allowedOutcomes(machine).map((value) => ({ value, label: CAMPAIGN_OUTCOME_LABELS[value] }));

/** Begins with what has not reached the server, else with the stored result. */
export function resultForm(
  machine: CampaignMachine,
  unsent?: Pick<QueuedInspection, "input" | "photo">,
): ResultForm {
  const known = unsent?.input ?? machine.result;
  const allowed = allowedOutcomes(machine);
  const outcome = allowed.find((code) => code === known?.outcome) ?? allowed[0] ?? "";
  return {
    texts: formStore({ outcome, note: known?.note ?? "", measurement: known?.measurement ?? "" }),
    photos: formStore({ picked: unsent?.photo ? [unsent.photo] : [] }),
    seen: machine,
  };
}
