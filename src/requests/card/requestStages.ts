import { REQUEST_STATUSES, type RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";

export interface Stage {
  key: string;
  title: string;
  at: string | null;
  hint: string | null;
  state: "done" | "current" | "todo" | "cancelled";
}

type Staged = Pick<
  RequestDetail,
  | "status"
  | "createdAt"
  | "assignedAt"
  | "acceptedAt"
  | "arrivedAt"
  | "completedAt"
  | "closedAt"
  | "cancelledAt"
  | "assignedTo"
  | "contractor"
>;

interface PlannedStage {
  key: string;
  /** The status of a request that has reached the stage. */
  status: RequestStatus;
  title: string;
  at: string | null;
  /** What a request in this stage waits for. */
  hint: string | null;
}

function plannedStages(request: Staged, owner: boolean): PlannedStage[] {
  const contractor = request.contractor?.company.name;
  const engineer = withInitials(request.assignedTo?.fullName);
  const worksAlone = owner && !contractor;
  const stages: (PlannedStage | false)[] = [
    {
      key: "created",
      status: "DRAFT",
      title: "Заявка создана",
      at: request.createdAt,
      hint: owner ? "Ждёт начала работ" : "Ждёт назначения инженера",
    },
    !worksAlone && {
      key: "assigned",
      status: "ASSIGNED",
      title: contractor ? "Исполнитель с биржи" : "Инженер назначен",
      at: request.assignedAt,
      hint: contractor
        ? `${contractor} · назначает инженера`
        : engineer
          ? `${engineer} · ждёт принятия`
          : "Ждёт принятия",
    },
    {
      key: "accepted",
      status: "IN_PROGRESS",
      title: worksAlone ? "Работа начата" : "Принята в работу",
      at: request.acceptedAt,
      hint: "Выезд на объект",
    },
    {
      key: "arrived",
      status: "ON_OBJECT",
      title: "На объекте",
      at: request.arrivedAt,
      hint: "Идут работы",
    },
    {
      key: "completed",
      status: "COMPLETED_BY_ENGINEER",
      title: "Работы выполнены",
      at: request.completedAt,
      hint: contractor
        ? "Проверка и приёмка по акту исполнителя"
        : owner
          ? "Стоимость и закрытие"
          : "Проверка диспетчером",
    },
    {
      key: "closed",
      status: "CLOSED",
      title: contractor ? "Работы приняты, акт исполнителя" : "Закрыта, акт сформирован",
      at: request.closedAt,
      hint: null,
    },
  ];
  return stages.filter((stage) => !!stage);
}

/** Unlike in lists, the letters of a name stay as they are written. */
function withInitials(fullName = ""): string {
  const [surname = "", ...others] = fullName.trim().split(/\s+/);
  return [surname, ...others.map((name) => `${[...name][0]}.`)].join(" ");
}

/** The way of a request, in the words of who looks at it. */
export function requestStages(request: Staged, { owner }: { owner: boolean }): Stage[] {
  const planned = plannedStages(request, owner);
  if (request.status === "CANCELLED") {
    const reached = planned.filter(({ at }) => at);
    return [
      ...reached.map(({ key, title, at }): Stage => ({ key, title, at, hint: null, state: "done" })),
      { key: "cancelled", title: "Заявка отменена", at: request.cancelledAt, hint: null, state: "cancelled" },
    ];
  }
  const rank = REQUEST_STATUSES.indexOf(request.status);
  // A status that this version does not know tells nothing of the way; the times do.
  const isReached = ({ status, at }: PlannedStage) =>
    rank < 0 ? !!at : REQUEST_STATUSES.indexOf(status) <= rank;
  const doneCount = planned.filter(isReached).length;
  return planned.map(({ key, title, at }, index): Stage => {
    if (index < doneCount) return { key, title, at, hint: null, state: "done" };
    // The hint of the last stage reached says what the next one waits for.
    if (index === doneCount) {
      return { key, title, at: null, hint: planned[index - 1]?.hint ?? null, state: "current" };
    }
    return { key, title, at: null, hint: null, state: "todo" };
  });
}
