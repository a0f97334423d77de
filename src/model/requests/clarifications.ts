import { codes } from "../text/codes";

/** A question to the customer's side of a request. */
export interface RequestClarification {
  id: string;
  question: string;
  /** An answer must include a photo. */
  photoRequired: boolean;
  waiting: boolean;
  canAnswer: boolean;
  /** May remind and move the due date. */
  canManage: boolean;
  /** May accept or return the answer. */
  canReview: boolean;
  /** Of the present answer, which it also tells from earlier ones. */
  answeredAt: string | null;
  reviewedAt: string | null;
  /** The remark with which an answer was returned. */
  returnReason: string | null;
  answer: string | null;
  hasPhoto: boolean;
  dueAt: string | null;
  remindedAt: string | null;
  /** What kind of text the question asks for. */
  textAnswer: ClarificationTextAnswer | null;
}

export interface ClarificationThread {
  items: RequestClarification[];
  canAsk: boolean;
  /** Which suggested questions suit the request. */
  template?: ClarificationTemplate;
}

type ClarificationTextAnswer = "ERROR_CODE" | "HOURS";
export type ClarificationTemplate = keyof typeof CLARIFICATION_TEMPLATES;

const NAMEPLATE = { question: "Приложите фото заводской таблички машины", photoRequired: true };
const ENGINE_HOURS = { question: "Укажите текущие моточасы", photoRequired: false };

/** The suggested questions. */
export const CLARIFICATION_TEMPLATES = {
  general: [
    { question: "Где стоит машина и как к ней подъехать?", photoRequired: false },
    { question: "Опишите неисправность и когда она проявляется", photoRequired: false },
  ],
  diagnostic: [{ question: "Какой код ошибки отображается?", photoRequired: false }, ENGINE_HOURS, NAMEPLATE],
  maintenance: [
    ENGINE_HOURS,
    { question: "Когда и на каких моточасах провели последнее ТО?", photoRequired: false },
    NAMEPLATE,
  ],
  warranty: [
    { question: "Укажите дату и моточасы появления дефекта", photoRequired: false },
    { question: "Приложите фото дефекта", photoRequired: true },
    NAMEPLATE,
  ],
} as const;

const TEMPLATE_OF: Readonly<Record<string, ClarificationTemplate>> = {
  REPAIR: "diagnostic",
  BREAKDOWN: "diagnostic",
  DIAGNOSTICS: "diagnostic",
  DIAGNOSTIC: "diagnostic",
  MAINTENANCE: "maintenance",
  WARRANTY: "warranty",
};

export function clarificationTemplate(requestType: string): ClarificationTemplate {
  return TEMPLATE_OF[requestType] ?? "general";
}

const ASKS_PHOTO = /табличк|шильд|серийн|заводск|фото (дефект|поломк|поврежден)/;
const ASKS_ERROR_CODE = /код[а-я]* (ошиб|неисправност)|ошиб[а-я]*[\s\S]{0,20}код/;
const ASKS_HOURS = /мото[\s·-]*час/;

/** The kind of text that answers a question, which spares the customer typing. */
export function clarificationTextAnswer(question: string): ClarificationTextAnswer | null {
  const text = question.toLowerCase().replaceAll("ё", "е");
  if (ASKS_PHOTO.test(text)) return null;
  if (ASKS_ERROR_CODE.test(text)) return "ERROR_CODE";
  return ASKS_HOURS.test(text) ? "HOURS" : null;
}

const queueStates = codes({
  WAITING: "Ждём уточнение",
  OVERDUE: "Просрочено уточнение",
  ANSWERED: "Ответ получен",
});
/** Where a question stands, in the list of what needs attention. */
export const CLARIFICATION_QUEUE_LABELS = queueStates.labels;
