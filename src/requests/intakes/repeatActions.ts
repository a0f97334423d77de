import { at } from "@/core/at";
import type { RequestType } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { type CodeOf, codes } from "@/model/text/codes";

const actions = codes({
  RETURN: "Прежнему исполнителю",
  DIAGNOSE: "Назначить диагностику",
  WARRANTY: "Подготовить рекламацию",
});
/** What a dispatcher can start when a customer's message repeats an earlier repair. */
export const REPEAT_ACTIONS = actions.labels;
export const REPEAT_ACTION_CHOICES = actions.choices;
export type RepeatAction = CodeOf<typeof actions.codes>;

/** The type that the new request must have. */
export const REPEAT_ACTION_TYPE: Readonly<Record<RepeatAction, RequestType>> = {
  RETURN: "REPAIR",
  DIAGNOSE: "DIAGNOSTICS",
  WARRANTY: "WARRANTY",
};

export function repeatActionOf(value: unknown): RepeatAction | null {
  return actions.codes.find((code) => code === value) ?? null;
}

type Agreement = NonNullable<RequestDetail["agreement"]>;
type Company = NonNullable<RequestDetail["contractor"]>["company"];

/** Who did a repair: an engineer of the company, or a contractor in one of three ways. */
export type PreviousPerformer =
  | (Agreement & { kind: "EXTERNAL" | "AGREEMENT" })
  | (Company & { kind: "COMPANY" })
  | { kind: "ENGINEER"; id: string; name: string };

type Performed = Pick<RequestDetail, "agreement" | "contractor" | "assignedTo">;

export function previousRepairPerformer({
  agreement,
  contractor,
  assignedTo,
}: Performed): PreviousPerformer | null {
  if (agreement) return { ...agreement, kind: agreement.external ? "EXTERNAL" : "AGREEMENT" };
  if (contractor) return { ...contractor.company, kind: "COMPANY" };
  return assignedTo && { kind: "ENGINEER", id: assignedTo.id, name: assignedTo.fullName };
}

/** Whether the new request has gone back to him. */
export function isReturned(
  { assignedTo, agreement, listing }: Pick<RequestDetail, "assignedTo" | "agreement" | "listing">,
  { kind, id }: PreviousPerformer,
): boolean {
  // Under an agreement it is offered to the company, which has another id.
  if (kind === "AGREEMENT") return !!listing?.target;
  return [assignedTo?.id, agreement?.id, listing?.target?.id].includes(id);
}

export interface ReturnOperation {
  path: string;
  body: Record<string, string>;
}

/** The POST call that hands a new request back to who did the earlier repair. The city serves a listing alone. */
export function repeatReturnOperation(
  requestId: string,
  performer: PreviousPerformer,
  city: string,
): ReturnOperation {
  const { id } = performer;
  switch (performer.kind) {
    case "ENGINEER":
      return { path: at("requests", requestId, "assign"), body: { engineerId: id } };
    case "EXTERNAL":
      return { path: at("requests", requestId, "assign-external"), body: { agreementId: id } };
    case "AGREEMENT":
      return { path: at("agreements", id, "send"), body: { requestId } };
    case "COMPANY":
      return {
        path: at("requests", requestId, "listing"),
        body: { mode: "OFFERS", city: city.trim(), targetCompanyId: id },
      };
  }
}
