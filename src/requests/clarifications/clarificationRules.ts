import { hasKept } from "@/core/taken";
import type { ClarificationThread, RequestClarification } from "@/model/requests/clarifications";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

const count = (items: readonly RequestClarification[], picks: (item: RequestClarification) => unknown) =>
  items.filter(picks).length;

export const toAnswer = (items: readonly RequestClarification[]) =>
  count(items, ({ canAnswer }) => canAnswer);

export const mayBeReviewed = ({ answeredAt, reviewedAt, canReview }: RequestClarification) =>
  !!answeredAt && !reviewedAt && canReview;

export function threadTitle(items: readonly RequestClarification[]): string {
  const waiting = count(items, (item) => item.waiting);
  const toReview = count(items, mayBeReviewed);
  return dots(
    "Уточнения по заявке",
    toAnswer(items) ? `нужно ответить: ${toAnswer(items)}` : waiting && `ждём ответа: ${waiting}`,
    toReview && `на проверке: ${toReview}`,
  );
}

/** The question and where it stands, above its answer. */
export function questionLines(item: RequestClarification): Line[] {
  const { question, photoRequired, waiting, answeredAt, reviewedAt, returnReason } = item;
  return [
    question,
    !!reviewedAt && { text: "Ответ принят", kind: "secondary", tone: "safe" },
    returnReason && { text: `Замечание диспетчера: ${returnReason}`, kind: "secondary", tone: "warn" },
    !answeredAt && {
      text: waiting ? (photoRequired ? "Нужно фото" : "Ожидает ответа") : "Вопрос закрыт",
      kind: "secondary",
    },
  ];
}

export const dueLine = ({ dueAt }: RequestClarification): Line =>
  dueAt && { text: `Ответ до ${formatDateTime(dueAt)}`, kind: "secondary" };

/** The instant that a due-date field holds: null when it is empty, undefined when it can't be read. */
export function readDue(text: string): string | null | undefined {
  return text.trim() === "" ? null : (parseDateTimeInput(text) ?? undefined);
}

/** A question being written. `name` is that of its text in the form. */
export interface DraftQuestion {
  name: string;
  photoRequired: boolean;
}

/** What the questions still need. */
export const questionsLack = (typed: Typed<string>, drafts: readonly DraftQuestion[]) => [
  drafts.length === 0 && "вопрос",
  drafts.map(({ name }) => tooShort(typed[name], 3, "вопрос")).find(Boolean) ?? false,
];

/** What is sent for the questions as typed; nothing while one of them or the due date can't be. */
export function askBody(typed: Typed<string>, drafts: readonly DraftQuestion[], fromTemplate: boolean) {
  const dueAt = readDue(typed.due ?? "");
  const questions = drafts.map(({ name, photoRequired }) => ({
    question: (typed[name] ?? "").trim(),
    photoRequired,
    dueAt,
  }));
  const isReady = questions.length > 0 && !questions.some(({ question }) => tooShort(question));
  if (dueAt === undefined || !isReady) return null;
  return fromTemplate ? { questions } : questions[0];
}

/** Every question asked is there, and was not before. */
export function showsQuestions(
  now: ClarificationThread,
  before: ClarificationThread | undefined,
  asked: NonNullable<ReturnType<typeof askBody>>,
): boolean {
  const known = before?.items.map(({ id }) => id);
  const added = known ? now.items.filter(({ id }) => !known.includes(id)) : [];
  const questions = "questions" in asked ? asked.questions : [asked];
  return questions.every((question) => added.some((item) => hasKept(item, question)));
}

type Sent = Readonly<Record<string, unknown>>;

/** The last segment of a step's path, and how the step shows in its question. */
const SHOWN: Readonly<
  Record<string, (now: RequestClarification, before: RequestClarification | undefined, sent: Sent) => boolean>
> = {
  remind: (now, before) => now.remindedAt !== before?.remindedAt,
  deadline: (now, _, { dueAt }) => hasKept(now, { dueAt }),
  review: (now, before) => !!now.reviewedAt && !before?.reviewedAt,
  return: (now, before, { reason }) =>
    !now.answeredAt && !!before?.answeredAt && hasKept(now, { returnReason: reason }),
  answer: (now, before, { answer, photo }) =>
    !!now.answeredAt &&
    now.answeredAt !== before?.answeredAt &&
    hasKept(now, { answer }) &&
    (!photo || now.hasPhoto),
};

export function showsStep(
  now: ClarificationThread,
  before: ClarificationThread | undefined,
  { to: [id, action = ""] = [], body = {} }: { to?: readonly string[]; body?: Sent },
): boolean {
  const [item, old] = [now, before].map((thread) => thread?.items.find((one) => one.id === id));
  return !!item && !!SHOWN[action]?.(item, old, body);
}

/** An answer may be a text, a photo or both; some questions need the photo. */
export function answerIsReady(item: RequestClarification, answer: string, hasPhoto: boolean): boolean {
  return hasPhoto || (!item.photoRequired && answer.trim() !== "");
}
