import { completeSchema, TOO_MANY_HOURS } from "@/model/requests/reportBodies";
import type { ErrorCode } from "@/model/server/errors";
import { LIMITS } from "@/model/server/limits";
import { parseDecimal } from "@/model/text/decimals";
import { buildCompletePayload, type CompleteForm, SHORTEST_NAME } from "./buildCompletePayload";
import { isPartTouched } from "./partRows";

export interface CompleteFormContext {
  /** Photos of the works, on the server and on the phone. */
  workPhotoCount: number;
  /** Photos of any kind that are still on their way from the phone. */
  queuedPhotoCount: number;
  /** Those that the server has refused: they don't go by themselves. */
  refusedPhotoCount?: number;
  currentEngineHours: number;
  /** Which required photos are missing, in words. */
  missingPhotos: readonly string[];
}

const FIELD_LABELS = new Map([
  ["engineerReport", "Отчёт"],
  ["engineerHours", "Трудозатраты"],
  ["equipmentHoursAtWork", "Моточасы"],
  ["customerSignature", "Подпись"],
  ["claim", "Рекламация"],
  ["parts", "Запчасти"],
]);

function labelled(field: unknown, message: string): string {
  const label = FIELD_LABELS.get(String(field));
  const isNamed = !label || message.toLowerCase().startsWith(label.toLowerCase());
  return isNamed ? message : `${label}: ${message}`;
}

/** Why the works can't be handed in yet; nothing when they can. */
export function validateCompleteForm(form: CompleteForm, context: CompleteFormContext): string[] {
  const problems = [
    ...photoProblems(context),
    ...reportProblems(form, context),
    form.claim && !form.claim.failedUnit.trim() && "Рекламация: укажите отказавший узел",
    form.claim && !form.claim.failureCause && "Рекламация: укажите причину отказа",
    signatureProblem(form),
    partProblem(form),
  ].filter((problem) => typeof problem === "string");
  return problems.length > 0 ? problems : limitProblems(form);
}

function photoProblems(context: CompleteFormContext) {
  const { queuedPhotoCount, refusedPhotoCount = 0, workPhotoCount, missingPhotos } = context;
  return [
    queuedPhotoCount === 1 && "Один снимок ещё не отправлен — дождитесь загрузки",
    queuedPhotoCount > 1 && `Ещё не отправлено снимков: ${queuedPhotoCount}`,
    refusedPhotoCount > 0 && `Фото не приняты сервером: ${refusedPhotoCount}. Отправьте снова или удалите`,
    workPhotoCount < 1 && "Нужна хотя бы одна фотография работ",
    ...missingPhotos,
  ];
}

function reportProblems(form: CompleteForm, { currentEngineHours }: CompleteFormContext) {
  const missing = LIMITS.MIN_ENGINEER_REPORT_LENGTH - form.report.trim().length;
  return [
    missing > 0 && `Опишите работы: ещё ${missing} символов`,
    hoursProblem(form.hours),
    engineHoursProblem(form.equipmentHours, currentEngineHours),
  ];
}

export function hoursProblem(typed: string): string | undefined {
  const hours = parseDecimal(typed) ?? 0;
  if (hours <= 0) return "Укажите затраченное время";
  return hours > LIMITS.MAX_ENGINEER_HOURS ? TOO_MANY_HOURS : undefined;
}

export function engineHoursProblem(typed: string, current: number): string | undefined {
  if (!typed.trim()) return undefined;
  const reading = parseDecimal(typed) ?? -1;
  if (reading < 0 || !Number.isInteger(reading)) return "Моточасы указываются целым числом";
  return reading < current ? `Моточасы не могут быть меньше ${current} — проверьте показание` : undefined;
}

function signatureProblem({ signature }: CompleteForm): string | undefined {
  const name = signature?.signerName.trim() ?? "";
  if (name && !signature?.path) return "Подпись: заказчик ещё не расписался";
  return signature?.path && name.length < SHORTEST_NAME ? "Подпись: укажите ФИО подписавшего" : undefined;
}

/** Of the first faulty row alone: the next one shows once this is mended. */
function partProblem({ parts }: CompleteForm): string | undefined {
  for (const row of parts.filter(isPartTouched)) {
    const name = row.name.trim();
    if (!name) return "У запчасти не указано наименование";
    if ((parseDecimal(row.quantity) ?? 0) <= 0) return `Укажите количество для «${name}»`;
  }
  return undefined;
}

/** What only the server's own check of the body finds, such as texts that are too long. */
function limitProblems(form: CompleteForm): string[] {
  const issues = completeSchema.safeParse(buildCompletePayload(form)).error?.issues ?? [];
  return issues.slice(0, 3).map(({ path, message }) => labelled(path[0], message));
}

/** What the server found wrong with the fields of a body. */
export function validationDetails(details: unknown): string[] {
  if (!Array.isArray(details)) return [];
  return details.flatMap((detail: { field?: unknown; message?: unknown } | null) =>
    typeof detail?.message === "string"
      ? [labelled(String(detail.field ?? "").split(".")[0], detail.message)]
      : [],
  );
}

const REFUSALS: { readonly [C in ErrorCode]?: string } = {
  TRANSITION_PRECONDITION_FAILED:
    "Сервер не принял отчёт: проверьте фотографию, описание работ и данные рекламации",
  STALE_VERSION: "Заявку изменил диспетчер. Откройте её заново и повторите",
  INVALID_TRANSITION: "Статус заявки уже изменился — работы могли принять без вас",
  NOT_ASSIGNEE: "Заявка передана другому инженеру",
  VALIDATION_ERROR: "Проверьте заполнение полей отчёта",
  INTERNAL_ERROR: "Сервер недоступен. Отчёт не отправлен, повторите при связи",
  SERVICE_UNAVAILABLE: "База данных недоступна. Отчёт не отправлен, повторите через минуту",
};

/** What users read about a refused report. */
export function submitErrorMessage(code: string, fallback: string): string {
  return (Object.hasOwn(REFUSALS, code) && REFUSALS[code as ErrorCode]) || fallback;
}
