/*
 * Puts the state of a unit's review into lines: first the question of the serial number, then the
 * expertise, its conclusion and the assignments that were replaced. Parts that do not apply leave
 * falsy entries.
 */
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { ShipmentInspection } from "@/model/warranty/claimRecords";
import type { Line } from "@/ui/Lines";

/**
 * Missing or empty text gives false, so no blank caption is made.
 */
const caption = (text: string | undefined): Line => !!text && { text, kind: "caption" };

function belonging({ response, resolution }: ShipmentInspection): string {
  // The resolution is looked at first, so it decides the wording whether or not the service has
  // responded.
  if (resolution) return `Принадлежность узла ${resolution.accepted ? "" : "не "}подтверждена`;
  return response ? "Ждём решения завода" : "Ждём пояснения сервиса";
}

/** How far the review of a unit is, and what both sides have said. */
export function reviewLines(inspection: ShipmentInspection): Line[] {
  const { mismatch, response, resolution, expertise } = inspection;
  return [
    mismatch && belonging(inspection),
    mismatch && caption(response?.text),
    mismatch && caption(resolution?.text),
    expertise &&
      (expertise.publishedAt
        ? "Заключение экспертизы"
        : dots("Экспертиза", expertise.assigneeName, `до ${formatDate(expertise.dueOn)}`)),
    caption(expertise?.conclusion),
    ...(expertise?.assignmentHistory ?? []).map(({ at, assigneeName, dueOn }) =>
      caption(dots(formatDate(at), `Заменено назначение ${assigneeName}`, `до ${formatDate(dueOn)}`)),
    ),
  ];
}
