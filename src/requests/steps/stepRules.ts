import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { TRANSITIONS, type TransitionCode } from "@/model/requests/transitions";

const IMMEDIATE = ["START", "ACCEPT", "ARRIVE"] as const;
/** A step without a form: it is sent from the card at once. */
export type ImmediateStep = (typeof IMMEDIATE)[number];

export const isImmediate = (code: TransitionCode): code is ImmediateStep =>
  (IMMEDIATE as readonly TransitionCode[]).includes(code);

/** The screen, below the request's own path, that a step with a form opens. */
export const ACTION_SCREEN: { readonly [C in TransitionCode]?: string } = {
  COMPLETE: "complete",
  CLOSE: "close",
  ASSIGN: "assign",
};

interface Viewer {
  /** Assigns the requests of others. */
  dispatcher?: boolean;
  /** Works alone and does everything himself. */
  owner?: boolean;
}

interface MainStep {
  code: TransitionCode;
  label: string;
  kind: "screen" | "immediate";
}

function candidates({ dispatcher, owner }: Viewer): TransitionCode[] {
  if (dispatcher) return ["CLOSE", "ASSIGN"];
  return owner ? ["START", "ARRIVE", "COMPLETE", "CLOSE"] : ["START", "ACCEPT", "ARRIVE", "COMPLETE"];
}

/** The one step that the card offers, out of those that the server allows. */
export function primaryAction(
  allowed: readonly TransitionCode[],
  { contracted, reassign, ...viewer }: Viewer & { contracted?: boolean; reassign?: boolean } = {},
): MainStep | null {
  const code = candidates(viewer).find((candidate) => allowed.includes(candidate));
  if (contracted || !code) return null;
  let { label } = TRANSITIONS[code];
  if (code === "ASSIGN" && reassign) label = "Переназначить";
  if (code === "CLOSE" && viewer.dispatcher) label = "Принять и закрыть";
  return { code, label, kind: code in ACTION_SCREEN ? "screen" : "immediate" };
}

const CONTRACTOR_HINTS = {
  working: "Работы ведёт исполнитель с биржи",
  review: "Исполнитель сдал работы. Есть замечания — «Вернуть исполнителю»; принять можно после его акта",
  accept: "Исполнитель закрыл заявку по акту — примите работы",
};
type ContractorStage = keyof typeof CONTRACTOR_HINTS;

/** How far the contractor from the exchange is; nothing when the company does the works itself. */
export function contractorStage({
  contractor,
  status,
}: Pick<RequestDetail, "contractor" | "status">): ContractorStage | undefined {
  if (!contractor) return undefined;
  if (status !== "COMPLETED_BY_ENGINEER") return "working";
  return contractor.request?.act ? "accept" : "review";
}

type Hints = { readonly [S in RequestStatus]?: string };

const DISPATCHER_HINTS: Hints = {
  DRAFT: "Назначьте инженера — он получит уведомление",
  COMPLETED_BY_ENGINEER:
    "Проверьте фото и отчёт. Есть замечания — «Вернуть на доработку»; всё верно — «Принять и закрыть», акт сформируется сам",
  ASSIGNED: "Ждём, когда инженер примет заявку",
  IN_PROGRESS: "Инженер в пути",
  ON_OBJECT: "Инженер на объекте",
};

const OWNER_HINTS: Hints = {
  DRAFT: "Возьмите заявку в работу, когда поедете к клиенту",
  COMPLETED_BY_ENGINEER: "Проставьте стоимость и закройте заявку — акт сформируется сам",
  CLOSED: "Заявка закрыта, акт можно отправить клиенту",
};

const HINTS: Hints = {
  ASSIGNED: "Примите заявку, чтобы диспетчер увидел, что вы выехали",
  IN_PROGRESS: "Отметьте прибытие, когда будете на объекте",
  ON_OBJECT: "Сфотографируйте выполненные работы и заполните отчёт",
  COMPLETED_BY_ENGINEER: "Работы отправлены диспетчеру на проверку",
  CLOSED: "Заявка закрыта и принята",
  CANCELLED: "Заявка отменена",
};

/** Where the request stands, and what the user is expected to do about it. */
export function statusHint(
  status: RequestStatus,
  { dispatcher, owner, contracted }: Viewer & { contracted?: ContractorStage } = {},
): string | null {
  if (contracted) return CONTRACTOR_HINTS[contracted];
  return (dispatcher && DISPATCHER_HINTS[status]) || (owner && OWNER_HINTS[status]) || HINTS[status] || null;
}

/** What the user reads once the server has taken a step. */
export function actionDoneMessage(code: TransitionCode, number: string): string {
  switch (code) {
    case "START":
      return `Заявка ${number} взята в работу`;
    case "CLOSE":
      return `Заявка ${number} закрыта, акт сформирован`;
    case "ACCEPT":
      return `Заявка ${number} принята в работу`;
    case "ARRIVE":
      return "Прибытие на объект отмечено";
    case "COMPLETE":
      return `Заявка ${number} отправлена на проверку`;
    case "ASSIGN":
      return `Заявка ${number} назначена`;
    default:
      return "Готово";
  }
}
