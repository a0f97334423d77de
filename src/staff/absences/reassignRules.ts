import { type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import type { Absence } from "@/model/staff/absences";
import { dots, plural } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";

interface ReassignOption {
  userId: string;
  fullName: string;
  note: string;
  /** Why he is away himself on that day. */
  absence: string | null;
}

/** A request as the lists of absent engineers show it. */
export interface BriefRequest {
  id: string;
  number: string;
  title: string;
  status: RequestStatus;
  plannedAt: string | null;
  equipment: { inventoryNumber: string; model: string };
}

export interface ReassignRequest extends BriefRequest {
  /** Whom the server proposes. */
  suggestedId: string | null;
  options: ReassignOption[];
}

export interface AbsenceReassignment {
  absence: Pick<Absence, "fullName" | "kind" | "startsOn" | "endsOn">;
  requests: ReassignRequest[];
}

/** By the request's id: an engineer, or nobody for a request that stays where it is. */
export type Choices = Readonly<Record<string, string | null>>;

export function briefLine({ equipment, plannedAt, status }: BriefRequest): string {
  return dots(
    `${equipment.inventoryNumber} ${equipment.model}`,
    plannedAt ? `срок ${formatDateTime(plannedAt)}` : "без срока",
    STATUS_META[status].label.toLowerCase(),
  );
}

/** Who gets a request. Only somebody whom the user can see in the list counts, also as a suggestion. */
export function chosenOption(request: ReassignRequest, made: Choices): ReassignOption | undefined {
  const id = request.id in made ? made[request.id] : request.suggestedId;
  return request.options.find(({ userId }) => userId === id);
}

/** The engineer of each request, whether chosen by the user or suggested. */
export function effectiveChoices(requests: readonly ReassignRequest[], made: Choices): Choices {
  return Object.fromEntries(
    requests.map((request) => [request.id, chosenOption(request, made)?.userId ?? null]),
  );
}

/** `unknown`: the numbers of the requests of which no answer came and that could not be read. */
export function reassignedText(
  done: number,
  failures: readonly string[],
  unknown: readonly string[] = [],
): string {
  const count = `${done} ${plural(done, "заявка переназначена", "заявки переназначены", "заявок переназначено")}`;
  return [
    done > 0 ? count : unknown.length === 0 && "Ни одна заявка не переназначена",
    failures.length > 0 && `Не переназначены: ${failures.join("; ")}`,
    unknown.length > 0 && `Нет связи, пока неизвестно, переназначены ли: ${unknown.join("; ")}`,
  ]
    .filter(Boolean)
    .join(". ");
}
