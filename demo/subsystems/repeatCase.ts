/*
 * Holds the record of a repair that did not last and turns it into the two views of it: an inbox
 * item for the service and a case for the customer. Both views share the same core fields and the
 * same deadline, which is worked out at the time of reading from the record and its request. Apart
 * from `sampleRepeatCases`, which seeds the demo, the functions read the world without changing
 * it.
 */
import { addIsoDays } from "@/model/time/days";
import type { RepeatWarrantyCase, WarrantyCase, WarrantyDeadline } from "@/model/warranty/repeatRecords";
import { warrantyMaterialKind } from "@/model/warranty/repeatRules";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import type { CompanyKey } from "./companies";
import { actOf } from "./deals";
import type { RequestRecord } from "./requestRecords";
import { may } from "./requestRules";
import type { Person } from "./users";

/** A repair that did not hold, with what both sides have said since. Its id is that of the repeat request. */
export interface RepeatCase extends Omit<WarrantyCase, "version" | "decision"> {
  id: string;
  originalId: string;
  repeatDefect: boolean;
  /** Who did the first repair; missing when the customer's own mechanics did. */
  service: CompanyKey | null;
  /**
   * Sent to clients as the text `version`; it starts at 1 and must grow with a change for outdated
   * writes to be noticed.
   */
  revision: number;
  /** When the last step was taken. */
  steppedAt: string;
  decision: RepeatWarrantyCase["decision"];
}

const DAY = 86_400_000;
/**
 * The day in UTC, as text that compares correctly with other ISO days.
 */
const today = () => new Date().toISOString().slice(0, 10);

/**
 * Builds a case at its first step without storing it. The service is taken from the first repair's
 * deal at this moment; without a deal it is null, and `customersCase` then shows the case as not
 * routed.
 */
export function newRepeatCase(
  world: World,
  id: string,
  originalId: string,
  repeatDefect: boolean,
): RepeatCase {
  const original = world.requests.find((request) => request.id === originalId);
  return {
    id,
    originalId,
    repeatDefect,
    service: original?.deal?.contractors.company ?? null,
    revision: 1,
    steppedAt: new Date().toISOString(),
    response: null,
    conclusion: null,
    conclusionHistory: [],
    materials: [],
    workPlan: null,
    decision: null,
  };
}

/** The service has asked for materials, and got a photo. */
export function sampleRepeatCases(world: World): RepeatCase[] {
  const named = (title: string) => world.requests.find((request) => request.title === title)!.id;
  const dayAgo = new Date(Date.now() - DAY).toISOString();
  // The sample is meant to be late: the materials are in, so the service is to act, and its due
  // day was yesterday. `deadlineOf` gives SERVICE, 1 waiting day and overdue, unless the request
  // is cancelled.
  return [
    {
      ...newRepeatCase(world, named("Снова отстаёт правая гусеница"), named("Ремонт гидромотора хода"), true),
      steppedAt: dayAgo,
      response: {
        status: "MATERIALS_PROVIDED",
        note: "Снимите гидромотор с двух сторон и запишите, как машина едет по прямой.",
        dueOn: addIsoDays(today(), -1),
        updatedAt: dayAgo,
        requiredMaterials: ["PHOTO", "VIDEO"],
      },
      materials: [
        {
          id: sampleId("repeat-material", 1),
          name: "Гидромотор справа.jpg",
          mimeType: "image/jpeg",
          createdAt: dayAgo,
        },
      ],
    },
  ];
}

/**
 * Says whose turn it is and for how long. Overdue concerns the service alone, and not on a
 * cancelled request. A due day of today is still in time, as the comparison is strict; 36 hours
 * since the last step count as 1 waiting day.
 */
function deadlineOf(
  { response, conclusion, steppedAt }: RepeatCase,
  { status }: RequestRecord,
): WarrantyDeadline {
  // The customer is to act while materials are awaited or a conclusion lies unanswered; in any
  // other state the turn is the service's.
  const isCustomers = response?.status === "WAITING_MATERIALS" || conclusion?.status === "SENT";
  return {
    nextActor: isCustomers ? "CUSTOMER" : "SERVICE",
    waitingDays: Math.floor((Date.now() - Date.parse(steppedAt)) / DAY),
    overdue: status !== "CANCELLED" && !isCustomers && !!response?.dueOn && response.dueOn < today(),
  };
}

/**
 * The revision goes out as text because it comes back in the `If-Match` header and is compared
 * there as a string.
 */
function shared({ response, conclusion, conclusionHistory, materials, workPlan, revision }: RepeatCase) {
  return { version: String(revision), response, conclusion, conclusionHistory, materials, workPlan };
}

export function inboxItem(record: RepeatCase, request: RequestRecord) {
  const { id, number, title } = request;
  return { id, number, title, ...shared(record), deadline: deadlineOf(record, request) };
}

/** The case on the customer's request; one that repeats nothing has no first repair. */
export function customersCase(
  world: World,
  user: Person,
  request: RequestRecord,
  record: RepeatCase | undefined,
): RepeatWarrantyCase {
  const original = world.requests.find(({ id }) => id === record?.originalId);
  // Without a case a fresh record fills in, so the answer keeps its shape; it is not stored, and
  // with no service its deadline is null.
  const known = record ?? newRepeatCase(world, request.id, "", false);
  // Answering needs a service on the other side as well as the right. Materials also stop once the
  // conclusion is accepted, whereas `canEdit` asks for the right alone.
  const mayAnswer = known.service !== null && may(user, "request:update");
  // Labour is covered for 90 days from the closing day: closed on 2030-01-01 gives 2030-04-01. A
  // first repair that is not closed has no such day.
  const until = original?.closedAt && addIsoDays(original.closedAt.slice(0, 10), 90);
  return {
    ...shared(known),
    ...(original && {
      original: {
        id: original.id,
        number: original.number,
        laborUntil: until ?? null,
        partsUntil: null,
        act: actOf(original) !== null,
      },
    }),
    repeatDefect: known.repeatDefect,
    routed: known.service !== null,
    deadline: known.service === null ? null : deadlineOf(known, request),
    decision: known.decision,
    canAnswerConclusion: mayAnswer,
    canProvideMaterials: mayAnswer && known.conclusion?.status !== "ACCEPTED",
    canEdit: may(user, "request:update"),
  };
}

/**
 * Goes by the type the file states; null from `warrantyMaterialKind` means a kind that is not
 * accepted.
 */
export const isMaterial = ({ type }: File): boolean => warrantyMaterialKind(type) !== null;
