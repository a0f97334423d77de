/*
 * Shows a factory which batches of parts keep failing, and lets it assign and finish a check of
 * each. The check lives inside the batch's record and goes from none to assigned to finished.
 * Whether it is overdue, and whether the reader may finish it, is worked out at each read.
 * Companies of another mode get an empty list of signals.
 */
import { AppError } from "@/model/server/errors";
import { addDaysIso } from "@/model/time/days";
import {
  batchInvestigationKeySchema,
  batchInvestigationSchema,
  defectStatsQuerySchema,
} from "@/model/warranty/factoryBodies";
import type {
  BatchInvestigation,
  BatchInvestigationItem,
  DefectStats,
} from "@/warranty/incoming/stats/defectStats";
import { bodyOf, checked, notFound, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import { assertMay } from "./requestRules";

/**
 * The two omitted fields depend on the current day and on who reads, so a stored value would go
 * out of date.
 */
type Batch = Omit<BatchInvestigationItem, "investigation"> & {
  investigation: Omit<BatchInvestigation, "overdue" | "canFinish"> | null;
};

const now = () => new Date().toISOString();

/**
 * The three batches show the three states: no check yet, a check that is two days late, and one
 * finished two days before it was due. The users must be there first, as the checks name the
 * factory's engineer.
 */
function sample({ users }: World): Batch[] {
  const engineer = users.find(({ email }) => email === "engineer@factory.example.com")!;
  const ago = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();
  const check = { assigneeId: engineer.id, assigneeName: engineer.fullName, cause: null, decision: null };
  return [
    {
      key: "a1".repeat(32),
      brand: "Горан",
      batch: "ГН-300",
      unit: "Гидронасос",
      cases: 5,
      from: ago(70),
      to: ago(4),
      investigation: null,
    },
    {
      key: "b2".repeat(32),
      brand: "Горан",
      batch: "РП-0426",
      unit: "Редуктор поворота",
      cases: 3,
      from: ago(61),
      to: ago(12),
      investigation: { ...check, dueOn: addDaysIso(now().slice(0, 10), -2), finishedAt: null },
    },
    {
      key: "c3".repeat(32),
      brand: "Горан",
      batch: "ГМ-112",
      unit: "Гидромотор хода",
      cases: 4,
      from: ago(84),
      to: ago(33),
      investigation: {
        ...check,
        dueOn: ago(20).slice(0, 10),
        finishedAt: ago(22),
        cause: "Раковины в литье корпуса у поставщика",
        decision: "Партия снята со склада, владельцам заменим гидромоторы",
      },
    },
  ];
}

/** Batches of parts that fail at several owners, and who at the factory checks them. */
export const batchChecks = subsystem(sample, (routes, world) => {
  routes.get("/incoming-claims/stats", (c) => {
    const { user } = c.var;
    assertMay(user, "claim:read");
    queryOf(c, defectStatsQuerySchema);
    if (COMPANIES[user.company].mode !== "FACTORY") return c.json({ batchSignals: [] } satisfies DefectStats);
    // This shapes only what the answer offers; the route that assigns checks the right to decide
    // on claims itself.
    const canAssign = user.role === "ADMIN" || user.role === "DISPATCHER";
    const shown = ({ investigation, ...batch }: Batch): BatchInvestigationItem => {
      if (!investigation) return { ...batch, investigation };
      const isOpen = !investigation.finishedAt;
      // A check due today is not late yet, and a finished one is not late at all. On 2030-05-10 an
      // open check due "2030-05-09" is overdue.
      const overdue = isOpen && investigation.dueOn < now().slice(0, 10);
      const canFinish = isOpen && (canAssign || investigation.assigneeId === user.id);
      return { ...batch, investigation: { ...investigation, overdue, canFinish } };
    };
    const staff = world.users.filter(({ company }) => company === user.company);
    // Signals leave out the key and the check; those travel in batchInvestigations, where the key
    // is needed to address a batch.
    return c.json({
      batchSignals: world.batchChecks.map(({ key: _, investigation: _check, ...signal }) => signal),
      batchInvestigations: {
        items: world.batchChecks.map(shown),
        canAssign,
        assignees: staff.map(({ id, fullName }) => ({ id, fullName })),
      },
    } satisfies DefectStats);
  });

  routes.patch("/incoming-claims/batch-investigations/:key", async (c) => {
    const { user } = c.var;
    assertMay(user, "claim:read");
    const key = checked(batchInvestigationKeySchema, c.req.param("key"));
    const body = await bodyOf(c, batchInvestigationSchema);
    const batch = world.batchChecks.find((known) => known.key === key);
    if (!batch || user.company !== "factory") throw notFound("Партия не найдена");
    // A finished check is final. This stands before the choice of action, so it can be neither
    // assigned anew nor finished twice.
    if (batch.investigation?.finishedAt) throw new AppError("INVALID_TRANSITION", "Проверку уже завершили");
    if (body.action === "ASSIGN") {
      assertMay(user, "claim:decide");
      const assignee = world.users.find(
        ({ id, company }) => id === body.assigneeId && company === user.company,
      );
      if (!assignee) throw notFound("Сотрудник не найден");
      // A new object is put in place, so assigning an open check to somebody else drops the former
      // assignee and due day. The name is copied, and a later change to the user does not reach
      // it.
      batch.investigation = {
        assigneeId: assignee.id,
        assigneeName: assignee.fullName,
        dueOn: body.dueOn,
        finishedAt: null,
        cause: null,
        decision: null,
      };
    } else {
      if (!batch.investigation) throw new AppError("INVALID_TRANSITION", "Проверка не назначена");
      const { cause, decision } = body;
      // The assignee and due day are kept beside the outcome. Setting finishedAt is what locks the
      // check.
      Object.assign(batch.investigation, { cause, decision, finishedAt: now() });
    }
    return c.json({});
  });
});
