import { type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { TRANSITIONS, type TransitionCode } from "@/model/requests/transitions";
import { outsideContractor } from "../outsideContractor";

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

/** How far the contractor from the exchange is; nothing when the company does the works itself, or they are over. */
function contractorStage({
  contractor,
  status,
}: Pick<RequestDetail, "contractor" | "status">): "working" | "review" | "accept" | undefined {
  if (!contractor || STATUS_META[status].terminal) return undefined;
  if (status !== "COMPLETED_BY_ENGINEER") return "working";
  return contractor.request?.act ? "accept" : "review";
}

/** Where a request stands. */
const STANDINGS: { readonly [S in RequestStatus]?: string } = {
  ASSIGNED: "Ждём, когда инженер примет заявку",
  IN_PROGRESS: "Инженер в пути",
  ON_OBJECT: "Инженер на объекте",
  COMPLETED_BY_ENGINEER: "Работы отправлены диспетчеру на проверку",
  CLOSED: "Заявка закрыта и принята",
  CANCELLED: "Заявка отменена",
};

/** The same while a contractor from outside the platform does the works. */
const STANDINGS_OUTSIDE: typeof STANDINGS = {
  ...STANDINGS,
  ASSIGNED: "Ждём, когда подрядчик примет заявку",
  IN_PROGRESS: "Подрядчик в пути",
  ON_OBJECT: "Подрядчик на объекте",
};

/** What is asked of whoever can take the step. */
const ASKED: { readonly [C in TransitionCode]?: string } = {
  START: "Возьмите заявку в работу, когда поедете к клиенту",
  ACCEPT: "Примите заявку, чтобы диспетчер увидел, что вы выехали",
  ARRIVE: "Отметьте прибытие, когда будете на объекте",
  COMPLETE: "Сфотографируйте выполненные работы и заполните отчёт",
};

type Hinted = Pick<RequestDetail, "status" | "contractor" | "availableTransitions"> &
  Partial<Pick<RequestDetail, "agreement" | "assignedTo">>;

/**
 * Where the request stands, or what the user is expected to do about it. `mayNotClose`: something is missing that its
 * closing waits for.
 */
export function statusHint(
  request: Hinted,
  { mayNotClose, ...viewer }: Viewer & { mayNotClose?: boolean },
): string | null {
  const { status, availableTransitions: allowed } = request;
  const stage = contractorStage(request);
  if (stage) return contractorHint(stage, allowed);
  const step = primaryAction(allowed, viewer)?.code;
  if (step === "ASSIGN" && status === "DRAFT") return "Назначьте инженера — он получит уведомление";
  if (step === "CLOSE") {
    if (!viewer.dispatcher) return "Проставьте стоимость и закройте заявку — акт сформируется сам";
    const check = "Проверьте фото и отчёт. Есть замечания — «Вернуть на доработку»";
    return mayNotClose ? check : `${check}; всё верно — «Принять и закрыть», акт сформируется сам`;
  }
  if (status === "CLOSED" && viewer.owner) return "Заявка закрыта, акт можно отправить клиенту";
  // Who works alone hands nothing in to anybody.
  if (status === "COMPLETED_BY_ENGINEER" && viewer.owner) return null;
  const isOutside = outsideContractor(request) !== null;
  return (step && ASKED[step]) || (isOutside ? STANDINGS_OUTSIDE : STANDINGS)[status] || null;
}

function contractorHint(stage: "working" | "review" | "accept", allowed: readonly TransitionCode[]): string {
  if (stage === "working") return "Работы ведёт исполнитель с биржи";
  if (stage === "accept") {
    const news = "Исполнитель закрыл заявку по акту";
    return allowed.includes("CLOSE") ? `${news} — примите работы` : news;
  }
  const news = "Исполнитель сдал работы";
  return allowed.includes("RETURN")
    ? `${news}. Есть замечания — «Вернуть исполнителю»; принять можно после его акта`
    : news;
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
