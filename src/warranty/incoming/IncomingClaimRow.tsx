/*
 * Draws one claim of the incoming list as a link to its page, with the lines and the lateness that
 * `incomingRow` works out for the tab it stands in.
 */
import { router } from "expo-router";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Lines } from "@/ui/Lines";
import { RecordRow } from "@/ui/RecordRow";
import { type IncomingTab, incomingRow } from "./incomingListRules";

export function IncomingClaimRow({ claim, tab }: { claim: ManufacturerClaim; tab: IncomingTab }) {
  // The tab matters as well as the claim, so one claim may read differently from tab to tab.
  const { lines, isLate } = incomingRow(claim, tab);
  return (
    <RecordRow
      role="link"
      frame={isLate ? "crit" : "iron"}
      onPress={() => router.push(`/incoming-claims/${claim.id}`)}
    >
      <Lines of={lines} />
    </RecordRow>
  );
}
