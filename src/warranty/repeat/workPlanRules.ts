import type { StaffUser } from "@/model/staff/userBodies";
import { dots } from "@/model/text/texts";
import { dayError, formatDateInput, parseDateInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { type WarrantyWorkPlanInput, warrantyWorkPlanInputSchema } from "@/model/warranty/repeatBodies";
import { WARRANTY_PLAN_LIMITS } from "@/model/warranty/repeatCodes";
import type { WarrantyCase, WarrantyWindow, WarrantyWorkPlan } from "@/model/warranty/repeatRecords";
import { warrantyWorkLines } from "@/model/warranty/repeatRules";
import { windowText } from "@/requests/visits/visitRules";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";

export const isDone = ({ completedAt }: WarrantyWorkPlan["tasks"][number]): boolean => !!completedAt;

/** There is work left, so both sides may still change its time. */
export const isOpenPlan = ({ tasks }: WarrantyWorkPlan): boolean => !tasks.every(isDone);

/** The service's conclusion, or a time that it proposes, waits for the customer's word. */
export function awaitsCustomer({ conclusion, workPlan }: Pick<WarrantyCase, "conclusion" | "workPlan">) {
  if (conclusion?.status === "SENT") return true;
  return !!workPlan && isOpenPlan(workPlan) && (!workPlan.dateResponse || !!workPlan.move?.windows?.length);
}

const DATE_ANSWERS = { CONFIRMED: "Дата согласована", RESCHEDULE: "Запрошен перенос" };

/** The proposed day and what the customer says to it. */
export function dateLines({ scheduledOn, assigneeName, dateResponse }: WarrantyWorkPlan): Line[] {
  return [
    dots("Предложенная дата", formatDateInput(scheduledOn), assigneeName),
    dateResponse
      ? dots(DATE_ANSWERS[dateResponse.status], "reason" in dateResponse && dateResponse.reason)
      : "Дата ждёт подтверждения",
  ];
}

/** The agreed window and the move that is asked for or proposed. */
export function bookingLines({ booking, move }: WarrantyWorkPlan): Line[] {
  const moves = move?.windows?.length ? "Предложен перенос" : "Запрошен перенос";
  return [
    booking && `Согласованное окно · ${windowText(booking)}`,
    move && `${dots(moves, move.reason)}. Действующее окно сохраняется до подтверждения.`,
  ];
}

export const lastMoveLine = ({ lastMove }: WarrantyWorkPlan): Line =>
  lastMove && `Перенесено с ${dots(formatDateTime(lastMove.from.startsAt), lastMove.reason)}`;

export const progressLine = ({ tasks }: WarrantyWorkPlan): string =>
  `Выполнено ${tasks.filter(isDone).length} из ${tasks.length}`;

export const isSameWindow = (a: WarrantyWindow | undefined, b: WarrantyWindow): boolean =>
  !!a && Date.parse(a.startsAt) === Date.parse(b.startsAt);

interface Named {
  id: string;
  fullName: string;
}

/** Who can be responsible: the user himself, the engineers at work, and whoever the plan names. */
export function candidates(
  user: Named | null,
  staff: readonly StaffUser[] = [],
  plan: WarrantyWorkPlan | null,
): { value: string; label: string }[] {
  const people: Named[] = [
    ...(user ? [user] : []),
    ...staff.filter(({ id, isActive }) => isActive && id !== user?.id),
  ];
  const { assigneeId: id, assigneeName: fullName } = plan ?? {};
  if (id && fullName && !people.some((person) => person.id === id)) people.push({ id, fullName });
  return people.map((person) => ({ value: person.id, label: person.fullName }));
}

/** What the form of a plan or of its move starts from. */
export function firstTexts(plan: WarrantyWorkPlan | null, coveredWork: string, userId: string) {
  return {
    assigneeId: plan?.assigneeId ?? userId,
    date: plan ? formatDateInput(plan.scheduledOn) : "",
    works: plan ? plan.tasks.map(({ title }) => title).join("\n") : coveredWork,
    reason: plan?.move?.reason ?? "",
  };
}
type PlanTyped = Typed<keyof ReturnType<typeof firstTexts>>;

/** A customer who has asked for another time has turned down the windows that were proposed. */
export const firstWindows = (plan: WarrantyWorkPlan | null): readonly WarrantyWindow[] =>
  plan?.dateResponse?.status === "RESCHEDULE" ? [] : (plan?.windows ?? []);

/** The windows to choose from. One that is chosen stays, so that the user can take it back. */
export function offeredWindows(
  found: readonly WarrantyWindow[],
  chosen: readonly WarrantyWindow[],
  booking: WarrantyWindow | undefined,
): WarrantyWindow[] {
  const others = chosen.filter((window) => !found.some((free) => isSameWindow(free, window)));
  return [...others, ...found].filter((window) => !isSameWindow(booking, window));
}

/** The step as it is sent; nothing while it can't be. */
export const sendablePlan = (body: object): WarrantyWorkPlanInput | null =>
  warrantyWorkPlanInputSchema.safeParse(body).data ?? null;

export function planBody(typed: PlanTyped, windows: readonly WarrantyWindow[]): WarrantyWorkPlanInput | null {
  return sendablePlan({
    action: "PLAN",
    assigneeId: typed.assigneeId,
    scheduledOn: parseDateInput(typed.date),
    tasks: warrantyWorkLines(typed.works),
    ...(windows.length > 0 && { windows }),
  });
}

export const dateError = ({ date }: Pick<PlanTyped, "date">) => dayError(date);

/** Too many works, or one whose name is too short or too long. */
export function worksError({ works }: Pick<PlanTyped, "works">): string | undefined {
  const lines = warrantyWorkLines(works);
  if (lines.length > WARRANTY_PLAN_LIMITS.WORKS) return `Не больше ${WARRANTY_PLAN_LIMITS.WORKS} позиций`;
  return lines.some(({ length }) => length < 3 || length > 250)
    ? "Укажите от 3 до 250 знаков на позицию"
    : undefined;
}

const sameWindows = (a: readonly WarrantyWindow[] = [], b: readonly WarrantyWindow[] = []) =>
  a.length === b.length && a.every((window, index) => isSameWindow(b[index], window));

const isBooked = (booking: WarrantyWindow | undefined, startsAt: string) =>
  !!booking && Date.parse(booking.startsAt) === Date.parse(startsAt);

/** The case shows the step. */
export function showsStep({ workPlan: plan }: WarrantyCase, body: WarrantyWorkPlanInput): boolean {
  if (!plan) return false;
  const { dateResponse, booking, move, tasks } = plan;
  switch (body.action) {
    case "PLAN":
      return (
        plan.assigneeId === body.assigneeId &&
        plan.scheduledOn === body.scheduledOn &&
        tasks.map(({ title }) => title).join("\n") === body.tasks.join("\n") &&
        sameWindows(plan.windows, body.windows)
      );
    case "DONE":
      // A colleague may have marked the same work, with another result.
      return tasks.some((task) => task.id === body.taskId && isDone(task) && task.result === body.result);
    case "CONFIRM_DATE":
      return dateResponse?.status === "CONFIRMED" && (!body.startsAt || isBooked(booking, body.startsAt));
    case "REQUEST_RESCHEDULE":
      return (dateResponse?.status === "RESCHEDULE" ? dateResponse : move)?.reason === body.reason;
    case "PROPOSE_MOVE":
      return move?.reason === body.reason && sameWindows(move.windows, body.windows);
    case "CONFIRM_MOVE":
      return isBooked(booking, body.startsAt);
  }
}
