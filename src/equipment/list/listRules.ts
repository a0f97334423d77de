/*
 * Holds the decisions of the machine list as plain functions, apart from the components: the
 * branch to filter by, the lines of a row, the words for an empty list and who may search for
 * replaced units. None keeps state, and the current time is passed in, so warranty wording and
 * colour follow the caller's clock.
 */
import type { SessionUser } from "@/model/account/sessionUser";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import type { RichLine } from "@/ui/Lines";
import { equipmentWarrantyLabel, isUnderWarranty } from "../warranty";

/** The branch that the list is narrowed to, as the server writes it; an empty text stands for all. */
export function branchInForce(
  chosen: string | null,
  ownBranch: string | null | undefined,
  branches: readonly string[] | undefined,
): string {
  // Only null and undefined fall through, so a chosen "" stops here and means all branches instead
  // of the user's own.
  const wanted = (chosen ?? ownBranch ?? "").toLowerCase();
  return branches?.find((name) => name.toLowerCase() === wanted) ?? "";
}

/** A machine's row, below its name. */
export function machineLines(machine: Equipment, isFleet: boolean, now: Date): (RichLine | false)[] {
  const { inventoryNumber, kind, engineHours, warrantyUntil, branchName, operators = [], location } = machine;
  const names = operators.map(({ fullName }) => fullName).join(", ");
  // Lines that do not apply stay in the array as false. Operator and site are shown to fleets
  // only, and a missing operator is a warning there.
  const lines: (RichLine | false)[] = [
    { text: dots(inventoryNumber, kind, `${formatNumber(engineHours)} мото·ч`), mark: inventoryNumber },
    {
      text: dots(equipmentWarrantyLabel(warrantyUntil, now), warrantyUntil && formatIsoDate(warrantyUntil)),
      tone: isUnderWarranty(warrantyUntil, now) ? "safe" : "smoke",
    },
    !!branchName && { text: branchName },
    isFleet &&
      (names
        ? { text: `Оператор: ${names}`, tone: "smoke" }
        : { text: "Оператор не закреплён", tone: "warn" }),
    isFleet && !!location && { text: `Объект: ${location.site.name}` },
  ];
  return lines.map((line) => line && { kind: "caption", ...line });
}

export function emptyListText(failed: boolean, search: string, warranty: string): string {
  // Comes first because a failed request says nothing about whether machines match.
  if (failed) return "Не удалось загрузить — проверьте связь";
  if (search) return `Ничего не нашли по «${search}»`;
  return warranty ? "По фильтру техники нет" : "Техники пока нет";
}

/** Whether the user may look up where a unit was taken off or put on. */
export const mayFindReplacements = ({ companyMode, role }: Pick<SessionUser, "companyMode" | "role">) =>
  (companyMode === "FLEET_OWNER" || companyMode === "FACTORY") && role !== "ENGINEER" && role !== "OPERATOR";
