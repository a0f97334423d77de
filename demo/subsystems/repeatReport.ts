/*
 * Serves the report on repairs that came back, and the task of finding out why, kept per repeat in
 * a map in the world. Rows are computed anew on each read from the repeat cases and their two
 * requests; only the tasks are stored. A write finds its row the same way, compares versions,
 * builds a new task from the stored one and puts it back in the map. What the reader may do with a
 * task is worked out on the way out and not stored.
 */
import type { RepairRepeatTask, RepeatReport, RepeatReportRow } from "@/finance/repeats/repeatRecords";
import { repairRepeatReportQuerySchema, repairRepeatTaskInputSchema } from "@/model/finance/repeatBodies";
import { AppError } from "@/model/server/errors";
import { bodyOf, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { RepeatCase } from "./repeatCase";
import { assertMay, may } from "./requestRules";
import type { Person } from "./users";

const DAY = 86_400_000;
const UNIT = "Гидромотор хода";

type Task = Omit<RepairRepeatTask, "assigneeName" | "canComplete" | "canCheck">;

/**
 * No decision gives UNKNOWN. A decision without covered work counts as PAID, whatever paidWork
 * says; covered work alone is COVERED, and together with paid work it is PARTIAL.
 */
const warrantyOf = (decision: RepeatCase["decision"]): RepeatReportRow["warranty"] => {
  if (!decision) return "UNKNOWN";
  if (!decision.coveredWork) return "PAID";
  return decision.paidWork ? "PARTIAL" : "COVERED";
};

/** A company's repairs that did not hold, and who finds out why. */
export const repeatReport = subsystem(
  /** By the repeat. */
  () => new Map<string, Task>(),
  (routes, world) => {
    const requestOf = (id: string) => world.requests.find((request) => request.id === id);

    // Adds to a stored task the assignee's name and the two flags that depend on who asks. A
    // repeat without a task gives null, and an assignee no longer among the users gives a null
    // name.
    const taskFor = (user: Person, id: string): RepairRepeatTask | null => {
      const task = world.repeatReport.get(id);
      if (!task) return null;
      const { assigneeId, completedAt, verification } = task;
      // Either the assignee or whoever may update requests can move the task on. Completion is
      // offered until completedAt is set, a check only while one is planned and has no result.
      const isHis = assigneeId === user.id || may(user, "request:update");
      return {
        ...task,
        assigneeName: world.users.find((one) => one.id === assigneeId)?.fullName ?? null,
        canComplete: isHis && !completedAt,
        canCheck: isHis && !!verification && !verification.checkedAt,
      };
    };

    // Only repeats with a repeatDefect whose request belongs to the user's company, and whose
    // original request still exists, become rows; the others drop out through the empty array.
    const rowsOf = (user: Person): (RepeatReportRow & { closedAt: number })[] =>
      world.repeatRepairs.flatMap(({ id, originalId, repeatDefect, decision }) => {
        const [repeat, previous] = [requestOf(id), requestOf(originalId)];
        if (!repeatDefect || repeat?.company !== user.company || !previous) return [];
        // An original without a closing time counts from its last update. Days are whole and
        // rounded down: closed 1 March 12:00 and repeated 4 March 11:00 is 71 hours, so 2 days. A
        // repeat created before that moment gives 0.
        const closedAt = Date.parse(previous.closedAt ?? previous.updatedAt);
        return {
          id,
          number: repeat.number,
          machine: `${repeat.equipment.manufacturer} ${repeat.equipment.model}`,
          unit: UNIT,
          days: Math.max(0, Math.floor((Date.parse(repeat.createdAt) - closedAt) / DAY)),
          warranty: warrantyOf(decision),
          previousId: previous.id,
          previousNumber: previous.number,
          task: taskFor(user, id),
          closedAt,
        };
      });

    routes.get("/requests/repeat-report", (c) => {
      const { user } = c.var;
      assertMay(user, "dashboard:read");
      // The period is measured against the closing of the original repair, not the creation of the
      // repeat. closedAt serves this filter and is then removed from the answer.
      const from = Date.now() - Number(queryOf(c, repairRepeatReportQuerySchema).days) * DAY;
      const rows = rowsOf(user)
        .filter(({ closedAt }) => closedAt >= from)
        .map(({ closedAt: _, ...row }) => row);
      // Counts rows by label, in the order in which the labels first appear. The label doubles as
      // the key.
      const counts = (labelOf: (row: RepeatReportRow) => string) =>
        [...Map.groupBy(rows, labelOf)].map(([label, { length: count }]) => ({ key: label, label, count }));
      return c.json({
        total: rows.length,
        machines: counts(({ machine }) => machine),
        units: counts(({ unit }) => unit ?? ""),
        rows,
        canManageTasks: may(user, "request:update"),
      } satisfies RepeatReport);
    });

    routes.get("/requests/repeat-report/staff", (c) =>
      c.json(
        world.users
          .filter(({ company }) => company === c.var.user.company)
          .map(({ id, fullName }) => ({ id, fullName })),
      ),
    );

    routes.put("/requests/repeat-report/:id/task", async (c) => {
      const { user } = c.var;
      // Rows are not cut by period here, so a task can be worked on after its repeat has left the
      // report.
      const row = rowsOf(user).find(({ id }) => id === c.req.param("id"));
      if (!row) throw notFound("Повтор не найден");
      // previousVersion and previousId are taken out so that the ASSIGN branch does not copy them
      // into the task.
      const { previousVersion, previousId: _, ...step } = await bodyOf(c, repairRepeatTaskInputSchema);
      const known = world.repeatReport.get(row.id);
      // A repeat without a task has the version null, so the first step must send null and later
      // ones the version last read.
      if ((known?.version ?? null) !== previousVersion) {
        throw new AppError("STALE_VERSION", "Разбор уже изменили. Откройте форму заново");
      }
      const now = new Date().toISOString();
      // The defaults serve a first step; known overrides them and the new version overrides known.
      // As this is a new object, an error thrown below leaves the stored task as it was.
      const task: Task = {
        assigneeId: "",
        dueOn: "",
        description: "",
        completedAt: null,
        resolution: null,
        verification: null,
        ...known,
        version: now,
      };
      switch (step.action) {
        case "ASSIGN": {
          const { action: _, ...fields } = step;
          Object.assign(task, fields);
          break;
        }
        case "COMPLETE":
          Object.assign(task, { resolution: step.resolution, completedAt: now });
          break;
        case "PLAN_CHECK": {
          const { dueOn, description, relatedNumber } = step;
          const next = world.requests.find(
            ({ company, number }) => company === user.company && number === relatedNumber,
          );
          // A number not found in the company is no error: the check is planned without a related
          // request.
          const related = next ? { id: next.id, number: next.number } : null;
          // Planning again replaces the earlier check together with its outcome.
          task.verification = { dueOn, description, related, outcome: null, result: null, checkedAt: null };
          break;
        }
        case "CHECK_RESULT": {
          if (!task.verification) throw new AppError("INVALID_TRANSITION", "Проверка не назначена");
          const { outcome, result } = step;
          task.verification = { ...task.verification, outcome, result, checkedAt: now };
        }
      }
      world.repeatReport.set(row.id, task);
      return c.json(taskFor(user, row.id));
    });
  },
);
