import { formatDateTime } from "@/model/time/dates";

/** Until when somebody has to confirm something. */
export const confirmBy = (dueAt: string, now: Date) => ({
  text: `Подтвердить до ${formatDateTime(dueAt)}`,
  tone: Date.parse(dueAt) < now.getTime() ? ("crit" as const) : undefined,
});
