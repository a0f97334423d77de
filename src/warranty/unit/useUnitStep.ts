import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import type { FilePart } from "@/device/diskType";
import { type Change, useChange } from "@/ui/useChange";
import { type ClaimSide, claimPath, claimShows, touchedOn } from "../claimSide";
import { hasTaken, type UnitStep } from "./unitSteps";

/** The unit's shipment under a claim, as one side of the claim has it on the screen. */
export interface UnitPlace extends ClaimSide {
  version: string;
}

export interface SentStep {
  step: UnitStep;
  file?: FilePart | null;
}

/** One step of the removed unit's review or of its way back. */
export function useUnitStep(place: UnitPlace, done: () => void = () => {}): Change<SentStep> {
  return useChange<SentStep>({
    send: async ({ step, file }) => {
      const path = claimPath(place, "shipment", "review");
      const body = { ...step, version: place.version };
      // An explanation always comes as a form, with a file or without.
      if (file || !("action" in step)) return api(path, { form: await formOf(body, { file }) });
      return api(path, { method: "POST", body });
    },
    taken: ({ step }) => claimShows(place, ({ shipment }) => !!shipment && hasTaken(shipment, step)),
    refresh: touchedOn(place),
    refused: "here",
    done,
  });
}
