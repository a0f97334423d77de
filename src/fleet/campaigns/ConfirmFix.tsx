/*
 * Offers one button that records the outcome FIXED for a machine whose repair is closed. It sends
 * a full result to the machine's result address, carrying over the note and measurement, and takes
 * the campaign list as proof that FIXED has arrived.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { ServiceCampaignResult } from "@/model/fleet/campaignBodies";
import type { CampaignMachine } from "@/model/fleet/campaigns";
import { Failure } from "@/ui/Failure";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { serviceCampaigns } from "./campaignQueries";
import { machineIn, revisionOf } from "./campaignRules";

interface Props {
  campaignId: string;
  machine: CampaignMachine;
  /** Another form speaks of the machine. */
  isQuiet: boolean;
}

/** Once the repair is closed, the dispatcher confirms that the defect is gone. */
export function ConfirmFix({ campaignId, machine, isQuiet }: Props) {
  const { id, repair, result } = machine;
  const confirm = useChange({
    send: () => {
      // What was measured and noted stays as it is.
      const { note, measurement } = result ?? {};
      // Empty texts become undefined, so a blank note counts as no note. The revision comes from
      // the machine as last drawn and tells which state of the result this confirmation builds on.
      const body: ServiceCampaignResult = {
        outcome: "FIXED",
        note: note || undefined,
        measurement: measurement || undefined,
        expectedRevision: revisionOf(machine),
      };
      return api(at("service-campaigns", campaignId, "machines", id, "result"), { method: "PUT", body });
    },
    taken: () =>
      becomes(serviceCampaigns(), (all) => machineIn(all, campaignId, id)?.result?.outcome === "FIXED"),
    refused: "here",
  });
  // While another form is open the button steps back to the secondary look and its failure stays
  // hidden, so that two messages do not compete over one machine.
  return (
    <>
      {repair?.status === "CLOSED" && result?.outcome !== "FIXED" && (
        <PrimaryButton
          secondary={isQuiet}
          title="Подтвердить устранение дефекта"
          busy={confirm.busy}
          onPress={confirm.run}
        />
      )}
      {!isQuiet && <Failure of={[confirm]} />}
    </>
  );
}
