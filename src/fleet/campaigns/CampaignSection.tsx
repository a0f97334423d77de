/*
 * Draws the head of one campaign: its lines of text, the button that closes it and the planner of
 * its inspections. Writers alone get the last two, and closing also needs the campaign to carry
 * results. The planner's open form lives in the map passed in from above, while its key ties it to
 * the filters.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { ServiceCampaign } from "@/model/fleet/campaigns";
import { Failure } from "@/ui/Failure";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { serviceCampaigns } from "./campaignQueries";
import { campaignLines } from "./campaignTexts";
import { InspectionPlanner, type PlanForm } from "./InspectionPlanner";
import type { OpenForms } from "./openForms";

interface Props {
  campaign: ServiceCampaign;
  mayWrite: boolean;
  /** Of the inspection planners. */
  forms: OpenForms<PlanForm>;
  /** With other filters the planner starts afresh. */
  filters: string;
}

/** One campaign; its machines follow below. */
export function CampaignSection({ campaign, mayWrite, forms, filters }: Props) {
  return (
    <Section title={campaign.title}>
      <Lines of={campaignLines(campaign)} />
      {mayWrite && campaign.results && <CloseCampaign campaign={campaign} />}
      {mayWrite && <InspectionPlanner key={filters} campaign={campaign} forms={forms} />}
    </Section>
  );
}

const BEFORE_CLOSING = {
  title: "Завершить кампанию?",
  text: "Владельцы больше не смогут записать результаты проверки. Открыть кампанию снова нельзя.",
  yes: "Завершить",
  no: "Оставить",
  destructive: true,
};

/**
 * Closing cannot be undone, so useChange gets a question to ask before it sends. The button goes
 * once closedAt is set, but the component itself stays mounted, and with it the place where a
 * refusal is shown.
 */
function CloseCampaign({ campaign: { id, closedAt } }: { campaign: ServiceCampaign }) {
  const close = useChange({
    ask: () => BEFORE_CLOSING,
    send: () => api(at("service-campaigns", id, "close"), { method: "PATCH" }),
    // The PATCH has no body to compare with, so the closedAt of this campaign in the list is the
    // proof.
    taken: () => becomes(serviceCampaigns(), (all) => all.some((one) => one.id === id && !!one.closedAt)),
    refused: "here",
  });
  return (
    <>
      {!closedAt && (
        <PrimaryButton secondary title="Завершить кампанию" busy={close.busy} onPress={close.run} />
      )}
      <Failure of={[close]} />
    </>
  );
}
