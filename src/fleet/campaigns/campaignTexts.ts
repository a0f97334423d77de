/*
 * Turns a campaign, or one machine in it, into lines of text that a screen can show, with a tone
 * or kind where a line needs one. Each part depends on the data being there: an absent value
 * leaves an empty entry in the list instead of a line. The functions share no state, and
 * everything they show is read from the object passed in.
 */
import {
  CAMPAIGN_OUTCOME_LABELS,
  CAMPAIGN_OUTCOMES,
  CAMPAIGN_STAGE_LABELS,
  type CampaignMachine,
  type CampaignStage,
  type ServiceCampaign,
} from "@/model/fleet/campaigns";
import { STATUS_META } from "@/model/requests/requestCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import type { Linked } from "@/ui/LinkLines";

/** What a campaign is about, and how far it has come. */
export function campaignLines(campaign: ServiceCampaign): Line[] {
  const { factory, brand, model, serialFrom, serialTo, instructions, dueOn, closedAt } = campaign;
  // The default makes the overdue count read 0 when the campaign gives stages without it.
  const { results, stages, overdueInspections = 0 } = campaign;
  // Only the first number is tested; the publishing form's rangeError asks for both ends or
  // neither.
  const serials = serialFrom && `заводские номера ${serialFrom}–${serialTo}`;
  // Results follow the order of CAMPAIGN_OUTCOMES, zeros included, while stages follow the key
  // order of the object received.
  return [
    { text: dots(factory, brand, model, serials), kind: "caption" },
    instructions,
    dueOn && `Проверить до ${formatIsoDate(dueOn)}`,
    closedAt && { text: "Кампания завершена", tone: "safe" },
    results && {
      text: dots(...CAMPAIGN_OUTCOMES.map((code) => `${CAMPAIGN_OUTCOME_LABELS[code]} ${results[code]}`)),
      kind: "secondary",
    },
    stages && {
      text: dots(
        ...Object.entries(stages).map(
          ([stage, count]) => `${CAMPAIGN_STAGE_LABELS[stage as CampaignStage]} ${count}`,
        ),
        `Просрочено осмотров ${overdueInspections}`,
      ),
      kind: "secondary",
    },
  ];
}

/** Which machine it is, and where it stands in the campaign; it opens the machine's card. */
export function machineLink(machine: CampaignMachine): Linked {
  const { id, number, model, branch, result, overdue, stage, inspection } = machine;
  const planned =
    inspection &&
    dots(`Осмотр до ${formatIsoDate(inspection.dueOn)}`, inspection.assignee ?? "Ответственный не назначен");
  // A result outranks a missed deadline: a machine that is FIXED and also overdue shows the
  // outcome in the "safe" tone, not the "crit" warning.
  return {
    title: dots(number, model, branch),
    to: `/equipment/${id}`,
    of: [
      result
        ? { text: CAMPAIGN_OUTCOME_LABELS[result.outcome], tone: TONES[result.outcome] }
        : overdue
          ? { text: "Срок проверки прошёл", tone: "crit" }
          : "Ждёт проверки",
      stage && { text: `Этап · ${CAMPAIGN_STAGE_LABELS[stage]}`, kind: "secondary" },
      planned && { text: planned, kind: "secondary" },
    ],
  };
}

/** The request that repairs the machine, and what was measured. */
export const repairLines = ({ repair, result }: CampaignMachine): Line[] => [
  repair && {
    text: dots("Заявка на ремонт", repair.number, repair.status && STATUS_META[repair.status].label),
    to: requestPath(repair.id),
  },
  result?.measurement && `Замер · ${result.measurement}`,
];

const TONES = { OK: "safe", NEEDS_REPAIR: "warn", FIXED: "safe" } as const;
