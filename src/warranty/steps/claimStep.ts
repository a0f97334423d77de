import type { ClaimEventKind } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import type { Line } from "@/ui/Lines";

/** The steps of a claim that have a form. */
const STEP_FORMS = ["answer", "reply", "ship", "received", "withdraw"] as const;
export type StepForm = (typeof STEP_FORMS)[number];

export const stepFrom = (kind: string | undefined): StepForm =>
  STEP_FORMS.find((known) => known === kind) ?? "reply";

type Claimed = Pick<ManufacturerClaim, "commercialWork">;

/** Without its claim, a warranty repair is one that the client pays for. Others are so already. */
export const withdrawalLines = ({ commercialWork }: Claimed): Line[] => [
  !commercialWork && {
    text: "Заявка станет коммерческим ремонтом и закроется обычным порядком — затраты останутся у вас.",
    kind: "secondary",
    tone: "warn",
  },
];

export const withdrawnText = ({ commercialWork }: Claimed): string =>
  commercialWork ? "Рекламация отозвана" : "Заявка стала коммерческим ремонтом";

/** A removed unit that goes to the factory under the claim. */
export interface UnitToShip {
  /** Its place among the replaced units of the request. */
  index: string;
  /** Of the request, as its card showed it. */
  version: string;
  label: string;
  /** The photo of its nameplate goes along. */
  hasPhoto: boolean;
}

/** As the card hands a unit over to the form. */
export type UnitParams = {
  unitIndex?: string;
  unitVersion?: string;
  unitLabel?: string;
  unitPhoto?: string;
};

export function unitFrom(step: StepForm, params: UnitParams): UnitToShip | null {
  const { unitIndex, unitVersion, unitLabel = "", unitPhoto } = params;
  if (step !== "ship" || unitIndex === undefined || !unitVersion) return null;
  return { index: unitIndex, version: unitVersion, label: unitLabel, hasPhoto: unitPhoto === "1" };
}

/** Whether the history has an entry with this text that was not there before. */
export function hasNewEvent(
  now: Pick<ManufacturerClaim, "events">,
  before: Pick<ManufacturerClaim, "events">,
  kind: ClaimEventKind,
  text: string,
): boolean {
  const known = before.events.map(({ id }) => id);
  return now.events.some(
    (event) => event.kind === kind && (event.text ?? "") === text.trim() && !known.includes(event.id),
  );
}
