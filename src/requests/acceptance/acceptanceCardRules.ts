import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatHours, formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { agreedAdditions } from "../additions/agreedAdditions";
import { undecidedSum, unpriced, waitsForAddition } from "../close/actFigures";

/** For `useFormVersion`: what is judged by whoever accepts works or sends them back. */
export const judgedIn = (request: RequestDetail) => {
  const { updatedAt, status, engineerReport, engineerHours, parts } = request;
  return {
    version: updatedAt,
    sent: [status, engineerReport, engineerHours, parts, waitsForAddition(request)],
  };
};

/** As `judgedIn`, for whoever makes the act by accepting: its card names what the act may lack. */
export const acceptedIn = (request: RequestDetail) => {
  const { version, sent } = judgedIn(request);
  return { version, sent: [...sent, unbilled(request)] };
};

/** The machine, where it stands, who handed the works in and when. */
export function handedIn(request: RequestDetail): string {
  const { equipment, site, assignedTo, contractor, completedAt } = request;
  const who = assignedTo?.fullName ?? contractor?.company.name;
  return dots(equipment.inventoryNumber, site.name, who, `сдал ${formatDateTime(completedAt)}`);
}

/** Nothing where no engineer of the company has reported: the hours and parts are the contractor's. */
export function effort({ engineerHours, parts }: RequestDetail): string | null {
  if (engineerHours === null) return null;
  const used = parts.map(({ name, quantity, unit }) => `${name} — ${formatNumber(quantity)} ${unit}`);
  return dots(`Нормо-часы: ${formatHours(engineerHours)}`, used.join("; ") || "без запчастей");
}

/** What the customer may not be billed for: the report as it was handed in makes the act. */
export function unbilled(request: RequestDetail): Line[] {
  const names = request.client || request.source ? unpriced(request) : [];
  const sum = undecidedSum(request);
  return [
    names.length > 0 && { text: `Без цены: ${names.join(", ")}`, tone: "warn" },
    sum && { text: sum, tone: "warn" },
    ...agreedAdditions(request),
  ];
}

/** Some works can't be accepted in passing: what their button says. */
export function acceptedOnCard({ type, contractor }: RequestDetail): string | null {
  if (type === "WARRANTY") return "Гарантия — в карточке";
  return contractor && "Приёмка по акту — в карточке";
}

interface Work {
  id: string;
  isKnown: boolean;
  isLoading: boolean;
}

/**
 * The works on the screen, by their ids. A new one joins at the end: above, it would push another repair's "Принять" under
 * the finger. So each waits for those before it, until one of them is too late.
 */
export function joined(shown: readonly string[], works: readonly Work[], isLate: boolean): string[] {
  const kept = shown.filter((id) => works.some((work) => work.id === id));
  const others = works.filter(({ id }) => !kept.includes(id));
  const next = isLate ? -1 : others.findIndex(({ isLoading }) => isLoading);
  const ready = next < 0 ? others : others.slice(0, next);
  return [...kept, ...ready.filter(({ isKnown }) => isKnown).map(({ id }) => id)];
}
